import { useState } from 'react';
import { useTimeout } from './useTimeout';

const deafAtFirstMs = 500;

/** True while the second half of a double click on what came before could still land on this component. */
export function useIsDeafAtFirst(): boolean {
  const [isDeaf, setIsDeaf] = useState(true);
  useTimeout(isDeaf, deafAtFirstMs, () => setIsDeaf(false));
  return isDeaf;
}
