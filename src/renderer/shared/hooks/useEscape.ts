import { useEffect, useEffectEvent } from 'react';

/** Hears Escape wherever the focus is, unless it ends a composition or a control has kept it for itself. */
export function useEscape(onEscape: () => void): void {
  const handleKey = useEffectEvent(({ key, isComposing }: KeyboardEvent) => {
    if (key === 'Escape' && !isComposing) onEscape();
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => handleKey(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);
}
