/*
 * Shares one media query between a plain getter for frame loops and a hook that renders again when
 * the preference changes.
 */
import { useSyncExternalStore } from 'react';

let query: MediaQueryList | undefined;

function reducedMotionQuery(): MediaQueryList {
  // Made on first use, so importing the module does not yet call `matchMedia`.
  query ??= matchMedia('(prefers-reduced-motion: reduce)');
  return query;
}

/** The system's preference right now; cheap enough to ask in every frame. */
export function prefersReducedMotion(): boolean {
  return reducedMotionQuery().matches;
}

function subscribe(onChange: () => void): () => void {
  reducedMotionQuery().addEventListener('change', onChange);
  return () => reducedMotionQuery().removeEventListener('change', onChange);
}

export function useReducedMotion(): boolean {
  return useSyncExternalStore(subscribe, prefersReducedMotion);
}
