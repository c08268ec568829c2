import { formatLocalISODate, timeOfDay } from './dates';
import { dayMs } from './durations';

const nearDayLabels = new Map([
  [-1, 'Yesterday'],
  [0, 'Today'],
  [1, 'Tomorrow'],
]);
const daysInWeek = 7;
const daysNamedByWeekday = 6;
const dayPeriodPattern = /\s?[ap]m$/i;

/** Local midnight of a "YYYY-MM-DD" key. */
export function fromDateKey(dateKey: string): Date {
  const [year = 0, month = 1, day = 1] = dateKey.split('-').map(Number);
  return new Date(year, month - 1, day);
}

/** The key of the day that lies so many calendar days on, or back when negative. */
export function addDays(dateKey: string, days: number): string {
  const date = fromDateKey(dateKey);
  return formatLocalISODate(date.setDate(date.getDate() + days));
}

/** The coming day with that number, counted from 0 for Sunday; the day itself when it is one. */
export function comingWeekday(dateKey: string, weekday: number): string {
  return addDays(dateKey, (weekday - fromDateKey(dateKey).getDay() + daysInWeek) % daysInWeek);
}

export function endOfMonth(dateKey: string): string {
  const date = fromDateKey(dateKey);
  return formatLocalISODate(date.setMonth(date.getMonth() + 1, 0));
}

/** Rounded, since a day on which the clocks change is not 24 hours long. */
export function daysFromToday(dateKey: string, now = Date.now()): number {
  return Math.round((fromDateKey(dateKey).getTime() - fromDateKey(formatLocalISODate(now)).getTime()) / dayMs);
}

/** "Today", "Thursday" within a week either way, else "Thu, Mar 5", with the year when it is another. */
export function dayLabel(dateKey: string, now = Date.now()): string {
  const days = daysFromToday(dateKey, now);
  const near = nearDayLabels.get(days);
  if (near) return near;
  const date = fromDateKey(dateKey);
  if (Math.abs(days) <= daysNamedByWeekday) return date.toLocaleDateString([], { weekday: 'long' });
  const year = date.getFullYear() === new Date(now).getFullYear() ? undefined : 'numeric';
  return date.toLocaleDateString([], { weekday: 'short', month: 'short', day: 'numeric', year });
}

/** "3:07 PM", as the system's locale writes it. */
export function formatTimeOfDay(time: number | string): string {
  return new Date(time).toLocaleTimeString([], timeOfDay);
}

/** "9:05 – 9:40 AM". */
export function formatTimeRange(start: number | string, end: number | string): string {
  const from = formatTimeOfDay(start);
  const to = formatTimeOfDay(end);
  const dayPeriod = dayPeriodPattern.exec(from)?.[0];
  return `${dayPeriod && to.endsWith(dayPeriod) ? from.slice(0, -dayPeriod.length) : from} – ${to}`;
}

/** "45s", "12m", "1h 30m". */
export function formatMeetingDuration(seconds: number): string {
  if (seconds < 60) return `${Math.max(0, Math.round(seconds))}s`;
  const minutes = Math.round(seconds / 60);
  if (minutes < 60) return `${minutes}m`;
  const hours = `${Math.floor(minutes / 60)}h`;
  return minutes % 60 === 0 ? hours : `${hours} ${minutes % 60}m`;
}

/** Groups come in the order in which their keys are first met. */
export function groupByDay<Item>(items: readonly Item[], keyOf: (item: Item) => string) {
  return Array.from(Map.groupBy(items, keyOf), ([key, grouped]) => ({ key, items: grouped }));
}
