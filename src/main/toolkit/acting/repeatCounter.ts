import { secondMs } from '@common/durations';

const repeatedClickWindowMs = 90 * secondMs;

/** Notices a brain that keeps trying the same thing, also from one turn to the next. */
export class RepeatCounter<Attempt> {
  private recent: { attempt: Attempt; at: number }[] = [];

  constructor(private readonly isSame: (first: Attempt, second: Attempt) => boolean) {}

  /** How often this has been tried lately, this time included. */
  count(attempt: Attempt): number {
    const now = Date.now();
    this.recent = [...this.recent.filter(({ at }) => now - at <= repeatedClickWindowMs), { attempt, at: now }];
    return this.recent.filter((earlier) => this.isSame(earlier.attempt, attempt)).length;
  }
}
