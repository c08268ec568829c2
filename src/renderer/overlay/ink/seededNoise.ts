const multiplier = 9301;
const increment = 49297;
const modulus = 233280;

/** Repeatable jitter from -1 to 1, so that a shape keeps its wobble each time it is rebuilt. */
export function seededNoise(seed: number): () => number {
  let state = Math.floor(seed * multiplier + increment) % modulus;
  return () => {
    state = (state * multiplier + increment) % modulus;
    return (state / modulus) * 2 - 1;
  };
}
