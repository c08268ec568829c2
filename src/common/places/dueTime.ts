import { parseMemoryDate } from '../dates';
import { dayMs } from '../durations';

interface TimeLeft {
  isOverdue: boolean;
  /** By the calendar: 0 is today, 1 tomorrow. */
  days: number;
  ms: number;
}

/** Null without a readable time. Local midnight stands for a date alone, which is due at that day's end. */
export function timeLeftUntil(dueAt: string | null, now: number): TimeLeft | null {
  const time = parseMemoryDate(dueAt ?? '');
  if (time === null) return null;
  const dueDay = startOfDay(time);
  const ms = (time === dueDay ? new Date(time).setHours(23, 59, 59, 999) : time) - now;
  // Rounded, for a day on which the clocks change is an hour longer or shorter.
  return { isOverdue: ms < 0, days: Math.round((dueDay - startOfDay(now)) / dayMs), ms };
}

export function dueLine({ isOverdue, days }: TimeLeft): string {
  if (isOverdue) return 'overdue';
  if (days === 0) return 'due today';
  return days === 1 ? 'due tomorrow' : `due in ${days} days`;
}

function startOfDay(time: number): number {
  return new Date(time).setHours(0, 0, 0, 0);
}
