import { type RefObject, useEffect, useRef } from 'react';

/** Unlike the attribute, this waits for `isWanted`: the box takes no focus while it is still opening. */
export function useAutoFocus(isWanted: boolean): RefObject<HTMLTextAreaElement | null> {
  const fieldRef = useRef<HTMLTextAreaElement>(null);
  useEffect(() => {
    const field = fieldRef.current;
    if (!isWanted || !field) return;
    field.focus({ preventScroll: true });
    field.selectionStart = field.value.length;
  }, [isWanted]);
  return fieldRef;
}
