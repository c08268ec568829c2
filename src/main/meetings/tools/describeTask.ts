/*
 * Words a task as its id and title, followed by the facts that apply to it in brackets. Days are
 * counted from today, so the same task can read differently tomorrow.
 */
import { formatLocalISODate, timeOfDay } from '@common/dates';
import { daysFromToday, fromDateKey } from '@common/dayLabels';
import type { Task } from '@common/meetings/task';

/** One line for the brain, led by the id that it needs to change the task. */
export function describeTask(task: Task): string {
  // Facts that don't apply are falsy and get filtered out. The first one always has text, so the
  // brackets are never empty.
  const facts = [
    spokenDue(task.dueDate),
    task.remindAt && !task.reminderFiredAt && `reminder at ${spokenTime(task.remindAt)}`,
    !task.isMine && `waiting on ${task.ownerLabel ?? 'someone'}`,
    task.meetingTitle && `from ${task.meetingTitle}`,
    task.status === 'done' && 'done',
  ];
  return `[${task.id}] ${task.title} (${facts.filter(Boolean).join(', ')})`;
}

export function spokenTime(instant: string): string {
  const time = new Date(instant);
  // Compares local calendar days: a time today goes without its weekday.
  const isToday = formatLocalISODate(time.getTime()) === formatLocalISODate();
  return time.toLocaleTimeString([], { ...timeOfDay, weekday: isToday ? undefined : 'long' });
}

function spokenDue(dueDate: string | null): string {
  if (!dueDate) return 'no date';
  // Yesterday gives -1 and reads as overdue; from 2 on, the date is spelled out.
  const days = daysFromToday(dueDate);
  if (days < 0) return `overdue since ${dueDate}`;
  if (days === 0) return 'due today';
  if (days === 1) return 'due tomorrow';
  return `due ${fromDateKey(dueDate).toLocaleDateString([], { weekday: 'long', month: 'short', day: 'numeric' })}`;
}
