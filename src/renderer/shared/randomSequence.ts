const multiplier = 9301;
const increment = 49297;

/** A sequence's state is a whole number below this. */
export const stateCount = 233280;

export function nextState(state: number): number {
  return Math.floor(state * multiplier + increment) % stateCount;
}

/** Numbers from 0 up to 1, the same on every machine: a linear congruential generator. */
export function randomSequence(firstState: number): () => number {
  let state = firstState;
  return () => {
    state = nextState(state);
    return state / stateCount;
  };
}
