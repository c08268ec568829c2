import { secondMs } from '@common/durations';
import { fullTurn } from '@common/numbers';

/** About an hour, and a whole number of turns for any wave whose rate is a multiple of 0.05 radians a second. */
const lapSeconds = 600 * fullTurn;

/**
 * A time for a shader that may run for weeks. It starts over now and then: with ever larger numbers, noise in 32-bit
 * floats grows coarse and its motion jerky.
 */
export function shaderSeconds(elapsedMs: number): number {
  return (Math.max(0, elapsedMs) / secondMs) % lapSeconds;
}
