/** Resolves after `durationMs`. Once `signal` aborts it never does, which ends the choreography that awaits it. */
export function wait(durationMs: number, signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(() => {
      if (!signal.aborted) resolve();
    }, durationMs);
  });
}
