import { nextState, randomSequence } from '@renderer/shared/randomSequence';

/** Repeatable jitter from -1 to 1, so that a shape keeps its wobble each time it is rebuilt. */
export function seededNoise(seed: number): () => number {
  const random = randomSequence(nextState(seed));
  return () => random() * 2 - 1;
}
