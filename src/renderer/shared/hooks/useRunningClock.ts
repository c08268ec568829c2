/*
 * Turns a start time into clock text through a ticking `now`.
 */
import { formatClock } from '@common/dates';
import { secondMs } from '@common/durations';
import { useNow } from './useNow';

/** "12:05" since `startedAt`, renewed every second while `isRunning`. */
export function useRunningClock(startedAt: number | null, isRunning = true): string {
  const now = useNow(secondMs, isRunning);
  // A null start counts as now, and a start later than the last tick is held at zero.
  return formatClock(Math.max(0, now - (startedAt ?? now)) / secondMs);
}
