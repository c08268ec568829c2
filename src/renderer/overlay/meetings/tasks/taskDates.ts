import { formatLocalISODate, monthAndDay, timeOfDay, yearUnlessCurrent } from '@common/dates';
import { addDays, comingWeekday, dayLabel, daysFromToday, fromDateKey } from '@common/dayLabels';

const sunday = 0;
const monday = 1;
const daysNamedByWeekday = 6;

/** The list's week ends on Sunday. The spoken one ends on Saturday, and is meant to. */
export function endOfWeek(dateKey: string): string {
  return comingWeekday(dateKey, sunday);
}

/** A full week on from a Monday. */
export function nextMonday(dateKey: string): string {
  return comingWeekday(addDays(dateKey, 1), monday);
}

/** "Tomorrow", "Thu" in the coming week, else "Mar 5". */
export function dueChipLabel(dateKey: string): string {
  const days = daysFromToday(dateKey);
  if (Math.abs(days) <= 1) return dayLabel(dateKey);
  if (days > 0 && days <= daysNamedByWeekday) return shortWeekday(dateKey);
  const date = fromDateKey(dateKey);
  return date.toLocaleDateString([], { ...monthAndDay, year: yearUnlessCurrent(date.getTime()) });
}

export function shortWeekday(dateKey: string): string {
  return fromDateKey(dateKey).toLocaleDateString([], { weekday: 'short' });
}

/** "9:30 AM", with the weekday before it on any other day. */
export function reminderLabel(remindAt: string): string {
  const time = new Date(remindAt);
  const isToday = formatLocalISODate(time.getTime()) === formatLocalISODate();
  return time.toLocaleTimeString([], { ...timeOfDay, weekday: isToday ? undefined : 'short' });
}
