const multiplier = 16_807;
const modulus = 2 ** 31 - 1;

/** Park and Miller's minimal standard generator: the same numbers between 0 and 1 for the same seed. */
export function seededRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state * multiplier) % modulus;
    return state / modulus;
  };
}
