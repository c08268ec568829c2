/*
 * Formats times for the memory tabs in the user's locale and finds the midnight at which a range
 * of days begins.
 */
import { monthAndDay, timeOfDay } from '@common/dates';
import { dayLabel, daysFromToday, fromDateKey } from '@common/dayLabels';

const inUserLocale = (options: Intl.DateTimeFormatOptions) => (timeMs: number) =>
  new Date(timeMs).toLocaleString([], options);

export const formatDate = inUserLocale({ ...monthAndDay, year: 'numeric' });
export const formatDateTime = inUserLocale({ ...monthAndDay, ...timeOfDay });
const formatFullDate = inUserLocale({ weekday: 'long', ...monthAndDay, year: 'numeric' });

/**
 * From -1 upwards, so yesterday and today, the day gets its short label; at -2 it gets the full
 * date with weekday and year.
 */
export function formatDayHeading(dayKey: string): string {
  return daysFromToday(dayKey) >= -1 ? dayLabel(dayKey) : formatFullDate(fromDateKey(dayKey).getTime());
}

/** By the calendar, since a day on which the clocks change does not have 24 hours. */
export function midnightDaysAgo(days: number): number {
  const today = new Date();
  // Date carries a day below 1 into the month before: 5 March less 13 days is day -8, which
  // becomes 20 February in a common year.
  return new Date(today.getFullYear(), today.getMonth(), today.getDate() - days).getTime();
}
