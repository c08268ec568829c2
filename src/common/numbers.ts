/** In radians. */
export const fullTurn = 2 * Math.PI;

/**
 * When the bounds cross, `maximum` wins: clamp(5, 10, 0) gives 0.
 */
export function clamp(value: number, minimum: number, maximum: number): number {
  return Math.min(maximum, Math.max(minimum, value));
}

export function clamp01(value: number): number {
  return clamp(value, 0, 1);
}

/**
 * `share` isn't clamped: lerp(10, 20, 1.5) gives 25.
 */
export function lerp(from: number, to: number, share: number): number {
  return from + (to - from) * share;
}

export function sum(values: Iterable<number>): number {
  let total = 0;
  for (const value of values) total += value;
  return total;
}

/**
 * Unlike the global `isFinite`, this converts nothing, so "5" gives false.
 */
export function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value);
}
