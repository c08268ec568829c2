/*
 * Turns a flat list of tasks into the titled sections of a range. For the open ranges the list is
 * sorted once and then split by owner and due date; filtering keeps the order, so the parts need
 * no sorting of their own. Finished tasks take a separate path, newest first and by the local day
 * of completion.
 */
import { formatLocalISODate } from '@common/dates';
import { dayLabel, fromDateKey, groupByDay } from '@common/dayLabels';
import type { Task } from '@common/meetings/task';
import type { TaskRange } from './taskRanges';

const doneLimit = 150;

export interface TaskGroup {
  key: string;
  title: string;
  tone?: 'danger' | 'waiting';
  tasks: Task[];
}

type DatedTask = Task & { dueDate: string };

/**
 * Only dismissed tasks are dropped from the open ranges, so a done one that is still in the list
 * keeps its place. The caller's array isn't reordered, because filter copies it before the sort.
 */
export function groupTasks(range: TaskRange, tasks: Task[], today: string): TaskGroup[] {
  if (range === 'done') return finishedGroups(tasks);
  const shown = tasks.filter(({ status }) => status !== 'dismissed').sort(compareOpenTasks);
  const own = shown.filter(({ isMine }) => isMine);
  const dated = own.filter((task): task is DatedTask => task.dueDate !== null);
  const undated = range === 'today' || range === 'week' ? own.filter(({ dueDate }) => dueDate === null) : [];
  const groups: TaskGroup[] = [
    ...datedGroups(range, dated, today),
    { key: 'undated', title: 'No date', tasks: undated },
    { key: 'waiting', title: 'Waiting on others', tone: 'waiting', tasks: shown.filter(({ isMine }) => !isMine) },
  ];
  // Callers can take an empty result to mean that there is nothing to show.
  return groups.filter((group) => group.tasks.length > 0);
}

function datedGroups(range: TaskRange, tasks: DatedTask[], today: string): TaskGroup[] {
  // This comes before the overdue split, so in a year's view a late task stays under its month:
  // '2026-03-02' goes to '2026-03'.
  if (range === 'year') return groupsBy(tasks, ({ dueDate }) => dueDate.slice(0, 'YYYY-MM'.length), monthName);
  // Date keys are year first and zero-padded, so comparing them as strings compares the days.
  const isOverdue = ({ dueDate }: DatedTask) => range === 'overdue' || dueDate < today;
  const coming = tasks.filter((task) => !isOverdue(task));
  return [
    { key: 'overdue', title: 'Overdue', tone: 'danger', tasks: tasks.filter(isOverdue) },
    ...groupsBy(coming, ({ dueDate }) => dueDate, dayLabel),
  ];
}

function finishedGroups(tasks: Task[]): TaskGroup[] {
  const finishedAt = ({ completedAt, createdAt }: Task) => Date.parse(completedAt ?? createdAt);
  // The sort has to come before the cut, or the limit would drop recent tasks instead of the
  // oldest.
  const latest = tasks
    .filter(({ status }) => status === 'done')
    .sort((a, b) => finishedAt(b) - finishedAt(a))
    .slice(0, doneLimit);
  return groupsBy(latest, (task) => formatLocalISODate(finishedAt(task)), dayLabel);
}

function groupsBy<Item extends Task>(tasks: Item[], keyOf: (task: Item) => string, titleOf: (key: string) => string) {
  return groupByDay(tasks, keyOf).map(({ key, items }): TaskGroup => ({ key, title: titleOf(key), tasks: items }));
}

function monthName(monthKey: string): string {
  return fromDateKey(monthKey).toLocaleDateString([], { month: 'long' });
}

/** The earliest due first and the undated last; among equals, the oldest first. */
function compareOpenTasks(a: Task, b: Task): number {
  if (a.dueDate === b.dueDate) return a.createdAt.localeCompare(b.createdAt);
  if (a.dueDate === null || b.dueDate === null) return a.dueDate === null ? 1 : -1;
  return a.dueDate.localeCompare(b.dueDate);
}
