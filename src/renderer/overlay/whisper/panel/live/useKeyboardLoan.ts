import { sendOverlayAction } from '@renderer/shared/pavuBridge';
import { type RefObject, useEffect } from 'react';

/** An overlay never has the keyboard by itself, so that a click on it leaves the call's window in front. */
export function borrowKeyboard(): void {
  sendOverlayAction({ type: 'setKeyboardWanted', isWanted: true });
}

export function returnKeyboard(): void {
  sendOverlayAction({ type: 'setKeyboardWanted', isWanted: false });
}

/** Gives the keyboard back on Escape, when the user turns to another window, and when the area goes away. */
export function useKeyboardReturn(areaRef: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const area = areaRef.current;
    if (!area) return;
    const listening = new AbortController();
    const options = { signal: listening.signal };
    let focused: HTMLElement | null = null;

    const noteFocus = ({ target }: FocusEvent) => {
      if (target instanceof HTMLElement) focused = target;
    };
    const leaveOnEscape = ({ key }: KeyboardEvent) => {
      if (key !== 'Escape') return;
      focused?.blur();
      focused = null;
      returnKeyboard();
    };
    area.addEventListener('focusin', noteFocus, options);
    window.addEventListener('keydown', leaveOnEscape, options);
    // The keyboard arrives a moment after the click that asked for it, and the field may lose focus in between.
    window.addEventListener('focus', () => focused?.focus(), options);
    window.addEventListener('blur', () => area.matches(':hover') || returnKeyboard(), options);
    return () => {
      listening.abort();
      returnKeyboard();
    };
  }, [areaRef]);
}
