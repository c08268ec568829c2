/** Something written, and the replacement that says it. */
export type Reading = readonly [written: RegExp, spoken: string];

/** Applies the readings in order, each to the result of the one before. */
export function applyReadings(text: string, readings: readonly Reading[]): string {
  return readings.reduce((result, [written, spoken]) => result.replace(written, spoken), text);
}
