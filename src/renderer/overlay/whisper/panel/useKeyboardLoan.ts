import { sendOverlayAction } from '@renderer/shared/pavuBridge';
import { type RefObject, useEffect } from 'react';

/** An overlay never has the keyboard by itself, so that a click on it leaves the call's window in front. */
export function borrowKeyboard(): void {
  sendOverlayAction({ type: 'setKeyboardWanted', isWanted: true });
}

function returnKeyboard(): void {
  sendOverlayAction({ type: 'setKeyboardWanted', isWanted: false });
}

/** Gives the keyboard back on Escape, when focus leaves the area, and when the area goes away. */
export function useKeyboardReturn(areaRef: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const listening = new AbortController();
    const options = { signal: listening.signal };
    const leaveOnEscape = ({ key }: KeyboardEvent) => {
      if (key !== 'Escape') return;
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
      returnKeyboard();
    };
    const returnUnlessInside = ({ relatedTarget }: FocusEvent) => {
      if (!(relatedTarget instanceof Node && areaRef.current?.contains(relatedTarget))) returnKeyboard();
    };
    window.addEventListener('keydown', leaveOnEscape, options);
    window.addEventListener('blur', returnKeyboard, options);
    areaRef.current?.addEventListener('focusout', returnUnlessInside, options);
    return () => {
      listening.abort();
      returnKeyboard();
    };
  }, [areaRef]);
}
