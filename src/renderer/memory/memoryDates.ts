import { formatLocalISODate, timeOfDay } from '@common/dates';

const monthAndDay: Intl.DateTimeFormatOptions = { month: 'short', day: 'numeric' };

const inUserLocale = (options: Intl.DateTimeFormatOptions) => (timeMs: number) =>
  new Date(timeMs).toLocaleString(undefined, options);

export const formatDate = inUserLocale({ ...monthAndDay, year: 'numeric' });
export const formatDateTime = inUserLocale({ ...monthAndDay, ...timeOfDay });
export const formatTime = inUserLocale(timeOfDay);
const formatFullDate = inUserLocale({ weekday: 'long', ...monthAndDay, year: 'numeric' });

export function formatDayHeading(timeMs: number): string {
  const day = formatLocalISODate(timeMs);
  if (day === formatLocalISODate()) return 'Today';
  return day === formatLocalISODate(midnightDaysAgo(1)) ? 'Yesterday' : formatFullDate(timeMs);
}

/** By the calendar, since a day on which the clocks change does not have 24 hours. */
export function midnightDaysAgo(days: number): number {
  const today = new Date();
  return new Date(today.getFullYear(), today.getMonth(), today.getDate() - days).getTime();
}
