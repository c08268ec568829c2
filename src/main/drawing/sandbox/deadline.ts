import { clockAllowanceMs, processorMs } from './processorTime';

/** The moment at which a piece of work is stopped, by whichever of the two measures gets there first. */
export interface TimeLimit {
  processorMs: number;
  clockMs: number;
}

/**
 * The time that some work has, all its steps together. Each step may compute for as long as its own limit says,
 * but by the clock they are all counted from the one start, and share one allowance.
 */
export class Deadline {
  private readonly startMs = performance.now();
  private grantedMs = 0;

  constructor(private readonly totalMs = Number.POSITIVE_INFINITY) {}

  nextStep(limitMs: number): TimeLimit {
    this.grantedMs = Math.min(this.totalMs, this.grantedMs + limitMs);
    return { processorMs: processorMs() + limitMs, clockMs: this.startMs + this.grantedMs + clockAllowanceMs };
  }
}
