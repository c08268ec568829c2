/** Resolves after `durationMs`, or rejects with the signal's reason as soon as it aborts. */
export function sleep(durationMs: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    signal?.throwIfAborted();
    const abort = () => {
      clearTimeout(timer);
      reject(signal?.reason);
    };
    const timer = setTimeout(() => {
      signal?.removeEventListener('abort', abort);
      resolve();
    }, durationMs);
    signal?.addEventListener('abort', abort, { once: true });
  });
}

/** A signal that aborts after `timeoutMs`, or earlier with the caller's own. */
export function timeoutSignal(timeoutMs: number, signal?: AbortSignal | null): AbortSignal {
  const timeout = AbortSignal.timeout(timeoutMs);
  return signal ? AbortSignal.any([signal, timeout]) : timeout;
}

/** What `work` gives, or `fallback` when it takes longer than `budgetMs`. The work itself goes on. */
export function within<Value, Fallback>(
  budgetMs: number,
  work: Promise<Value>,
  fallback: Fallback,
): Promise<Value | Fallback> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => resolve(fallback), budgetMs);
    work.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

/** Holds at most one pending call: starting it again replaces the call that was waiting. */
export class Timer {
  private handle: NodeJS.Timeout | null = null;

  get isRunning(): boolean {
    return this.handle !== null;
  }

  start(delayMs: number, run: () => void): void {
    this.stop();
    this.handle = setTimeout(() => {
      this.handle = null;
      run();
    }, delayMs);
  }

  repeat(intervalMs: number, run: () => void): void {
    this.stop();
    this.handle = setInterval(run, intervalMs);
  }

  stop(): void {
    if (this.handle) clearTimeout(this.handle);
    this.handle = null;
  }
}
