import { useLayoutEffect, useState } from 'react';

/** The time in milliseconds since the epoch, renewed every `intervalMs` while `isActive`. */
export function useNow(intervalMs: number, isActive = true): number {
  const [now, setNow] = useState(Date.now);

  // Before the paint, or a clock that resumes would show a time from before its pause for one frame.
  useLayoutEffect(() => {
    if (!isActive) return;
    setNow(Date.now());
    const timer = setInterval(() => setNow(Date.now()), intervalMs);
    return () => clearInterval(timer);
  }, [intervalMs, isActive]);

  return now;
}
