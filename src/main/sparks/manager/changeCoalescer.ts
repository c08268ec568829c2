/** Turns a burst of calls for one key into a single call, `delayMs` after the first of them. */
export class ChangeCoalescer {
  private readonly timers = new Map<string, NodeJS.Timeout>();
  private isStopped = false;

  constructor(private readonly delayMs: number) {}

  schedule(key: string, run: () => void): void {
    if (this.isStopped || this.timers.has(key)) return;
    const timer = setTimeout(() => {
      this.timers.delete(key);
      run();
    }, this.delayMs);
    this.timers.set(key, timer);
  }

  cancel(key: string): void {
    clearTimeout(this.timers.get(key));
    this.timers.delete(key);
  }

  /** For good. */
  stop(): void {
    this.isStopped = true;
    for (const key of this.timers.keys()) this.cancel(key);
  }
}
