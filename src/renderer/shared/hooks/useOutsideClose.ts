/*
 * Reports presses that land outside one element, listening on the document only while that element
 * is open.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react';

/** While open, a press anywhere outside the element closes it. */
export function useOutsideClose(ref: RefObject<Element | null>, isOpen: boolean, onClose: () => void): void {
  const closeIfOutside = useEffectEvent(({ target }: PointerEvent) => {
    if (target instanceof Node && !ref.current?.contains(target)) onClose();
  });

  useEffect(() => {
    if (!isOpen) return;
    const listener = (event: PointerEvent) => closeIfOutside(event);
    // The capture phase hears the press before a handler further down can stop it from bubbling.
    document.addEventListener('pointerdown', listener, true);
    return () => document.removeEventListener('pointerdown', listener, true);
  }, [ref, isOpen]);
}
