/*
 * Chooses the monitor's content from the standing, the presence of a picture and the time passed
 * in.
 */
import { secondMs } from '@common/durations';
import type { DeskStanding } from '../deskStanding';

/** How long the last thing that a task showed stays on the screen after it has ended. */
const resultHeldMs = 30 * secondMs;

export type MonitorContent = 'boot' | 'rest' | 'terminal' | 'reader' | 'editor' | 'picture' | 'off' | 'blank';

/**
 * Looks at the first finished task alone; 0 lies long past, so nothing is held.
 */
export function resultHeldUntil({ finished: [last] }: DeskStanding): number {
  return last?.finishedAt ? Date.parse(last.finishedAt) + resultHeldMs : 0;
}

export function monitorContentOf(standing: DeskStanding, hasPicture: boolean, now: number): MonitorContent {
  const { mood, desk } = standing;
  if (mood === 'waking') return 'boot';
  if (mood === 'asleep') return 'off';
  // Lines of output win over the picture unless the Desk is in its browser.
  const drawn = desk && desk.screenMode !== 'browser' && desk.terminal.length > 0 ? desk.screenMode : null;
  const work = drawn ?? (hasPicture ? 'picture' : null);
  if (mood !== 'idle') return work ?? 'blank';
  // A task that ended at 12:00:00 stays up until 12:00:30.
  return work && now < resultHeldUntil(standing) ? work : 'rest';
}
