const fnvOffsetBasis = 2166136261;
const fnvPrime = 16777619;
const hashSteps = 100_000;
const generatorModulus = 233280;

/** From 0 up to 1, the same on every machine: FNV-1a. Each salt gives a text another, unrelated number. */
export function hash(text: string, salt = 0): number {
  let value = fnvOffsetBasis ^ salt;
  for (let index = 0; index < text.length; index++) value = Math.imul(value ^ text.charCodeAt(index), fnvPrime);
  return ((value >>> 0) % hashSteps) / hashSteps;
}

/** A linear congruential generator of numbers from 0 up to 1. */
export function seeded(seed: number): () => number {
  let state = Math.floor(seed * generatorModulus) || 1;
  return () => {
    state = (state * 9301 + 49297) % generatorModulus;
    return state / generatorModulus;
  };
}
