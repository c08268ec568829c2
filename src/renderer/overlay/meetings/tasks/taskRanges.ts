/*
 * Defines the ranges, their wording and the query behind each. The type is derived from the order
 * array, so a range added there doesn't compile until both records have an entry for it, and it
 * needs its own case in queryForRange.
 */
import { addDays, endOfMonth } from '@common/dayLabels';
import type { TaskQuery } from '@common/meetings/task';
import { endOfWeek } from './taskDates';

export const rangeOrder = ['today', 'week', 'month', 'year', 'overdue', 'done'] as const;
export type TaskRange = (typeof rangeOrder)[number];

export const rangeLabels: Record<TaskRange, string> = {
  today: 'Today',
  week: 'This week',
  month: 'This month',
  year: 'This year',
  overdue: 'Overdue',
  done: 'Done',
};

export const emptyCopy: Record<TaskRange, string> = {
  today: 'Nothing due today. Add one above, or tell Pavu: "remind me to send the deck Friday."',
  week: 'Nothing due this week.',
  month: 'Nothing due this month.',
  year: 'Nothing due this year.',
  overdue: "You're all caught up.",
  done: 'Finished tasks show up here.',
};

export function queryForRange(range: TaskRange, today: string): TaskQuery {
  switch (range) {
    case 'today':
      // There is no lower bound, so late tasks are asked for as well, and groupTasks puts them
      // under "Overdue".
      return { to: today, status: 'open', includeUndated: true };
    case 'week':
      return { from: today, to: endOfWeek(today), status: 'open', includeUndated: true };
    case 'month':
      return { from: today, to: endOfMonth(today), status: 'open', includeUndated: false };
    case 'year':
      return { from: today, to: `${today.slice(0, 'YYYY'.length)}-12-31`, status: 'open', includeUndated: false };
    case 'overdue':
      // Ends the day before: on 2026-03-05 the last day is 2026-03-04, so a task due today isn't
      // late yet.
      return { to: addDays(today, -1), status: 'open', includeUndated: false };
    case 'done':
      return { status: 'done', includeUndated: true };
  }
}
