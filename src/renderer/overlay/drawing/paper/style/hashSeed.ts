import { fnv1a } from '@common/hashString';

const seedCount = 1_000_000_000;

/** A sketch's seed, from 1 up; its parts take theirs by adding small offsets. */
export function hashSeed(text: string): number {
  return (fnv1a(text) % seedCount) + 1;
}
