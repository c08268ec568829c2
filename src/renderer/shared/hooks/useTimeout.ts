import { useEffect, useEffectEvent } from 'react';

/** Calls `onElapsed` once `subject` has stayed the same for `delayMs`. Nothing is waited for while it is false or null. */
export function useTimeout(subject: unknown, delayMs: number, onElapsed: () => void): void {
  const elapse = useEffectEvent(onElapsed);
  useEffect(() => {
    if (subject === false || subject === null) return;
    const timer = setTimeout(() => elapse(), delayMs);
    return () => clearTimeout(timer);
  }, [subject, delayMs]);
}
