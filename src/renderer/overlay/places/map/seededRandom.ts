import { fnv1a } from '@common/hashString';
import { randomSequence, stateCount } from '@renderer/shared/randomSequence';

const hashSteps = 100_000;

/** From 0 up to 1, the same on every machine. Each salt gives a text another, unrelated number. */
export function hash(text: string, salt = 0): number {
  return (fnv1a(text, salt) % hashSteps) / hashSteps;
}

/** Repeatable numbers from 0 up to 1, for a seed in the same range. */
export function seeded(seed: number): () => number {
  return randomSequence(Math.floor(seed * stateCount) || 1);
}
