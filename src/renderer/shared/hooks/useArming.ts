import { useState } from 'react';

/** For a button that cannot be undone: the first press arms it, and the second confirms. */
export function useArming(onConfirm: () => void) {
  const [isArmed, setIsArmed] = useState(false);

  function press(): void {
    setIsArmed(!isArmed);
    if (isArmed) onConfirm();
  }

  return { isArmed, press, disarm: () => setIsArmed(false) };
}
