/** A measurement, alone or with the most that it may be. */
type Figure = number | { measured: number; atMost: number };

const decimals = 3;

/** Prints a `key value` line for each figure. One that is over its mark fails the run. */
export function reportFigures(figures: Record<string, Figure>): void {
  for (const [key, figure] of Object.entries(figures)) {
    const { measured, atMost } = typeof figure === 'number' ? { measured: figure, atMost: Infinity } : figure;
    console.log(`${key} ${Number(measured.toFixed(decimals))}`);
    if (measured <= atMost) continue;
    console.error(`Over its mark of ${atMost}: ${key}`);
    process.exitCode = 1;
  }
}

export function percentile(values: number[], share: number): number {
  return values.toSorted((first, second) => first - second)[Math.floor(values.length * share)] ?? Number.NaN;
}

export function median(values: number[]): number {
  return percentile(values, 0.5);
}

export async function durationMsOf(work: () => unknown): Promise<number> {
  const startedAt = performance.now();
  await work();
  return performance.now() - startedAt;
}
