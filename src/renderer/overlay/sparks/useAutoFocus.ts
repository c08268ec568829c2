import { type RefObject, useEffect, useRef } from 'react';

/** Unlike the attribute, this waits for `isWanted`: the box takes no focus while it is still opening. */
export function useAutoFocus(isWanted: boolean): RefObject<HTMLTextAreaElement | null> {
  const fieldRef = useRef<HTMLTextAreaElement>(null);
  useEffect(() => {
    if (isWanted) fieldRef.current?.focus({ preventScroll: true });
  }, [isWanted]);
  return fieldRef;
}
