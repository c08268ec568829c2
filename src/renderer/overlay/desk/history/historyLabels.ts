/*
 * Puts the history's days and file sizes into words. Days are counted on the local calendar and
 * dates are written in the default locale; grouping compares the finished labels of neighbouring
 * items.
 */
import { kibibyte, mebibyte } from '@common/byteSizes';
import { formatLocalISODate } from '@common/dates';
import { daysFromToday } from '@common/dayLabels';

const daysNamedByWeekday = 7;
const daysNamedByDate = 60;

/** Grows coarser with age: "Yesterday", "Tuesday", "March 5", "January 2026". */
export function historyDayLabel(iso: string, now = Date.now()): string {
  const time = new Date(iso);
  // The sign is turned to count backwards, so a time ahead of now comes out below zero and reads
  // "Today".
  const daysAgo = -daysFromToday(formatLocalISODate(time.getTime()), now);
  if (daysAgo <= 0) return 'Today';
  if (daysAgo === 1) return 'Yesterday';
  if (daysAgo < daysNamedByWeekday) return time.toLocaleDateString([], { weekday: 'long' });
  const isRecent = daysAgo < daysNamedByDate && time.getFullYear() === new Date(now).getFullYear();
  return time.toLocaleDateString([], isRecent ? { day: 'numeric', month: 'long' } : { month: 'long', year: 'numeric' });
}

/** Keeps the cloud's order, so a label comes twice when the items are not in order of time. */
export function groupHistoryByDay<Item>(items: readonly Item[], timeOf: (item: Item) => string) {
  // The tuple type promises at least one item, which holds because a group is made together with
  // its first.
  const groups: { label: string; items: [Item, ...Item[]] }[] = [];
  for (const item of items) {
    const label = historyDayLabel(timeOf(item));
    const last = groups.at(-1);
    if (last?.label === label) last.items.push(item);
    else groups.push({ label, items: [item] });
  }
  return groups;
}

export function sizeLabel(bytes: number): string {
  if (bytes < kibibyte) return `${bytes} B`;
  return bytes < mebibyte ? `${Math.round(bytes / kibibyte)} KB` : `${(bytes / mebibyte).toFixed(1)} MB`;
}
