/*
 * Answers a question about the user's tasks with text for the assistant to say. The range picks a
 * query built on today's local date, and the tasks that come back are split into the user's own
 * and those of others, each group cut to its own maximum. Nothing is caught here, so a failed
 * request rejects to the caller.
 */
import { formatLocalISODate } from '@common/dates';
import { addDays, comingWeekday, endOfMonth } from '@common/dayLabels';
import type { Task, TaskQuery } from '@common/meetings/task';
import type { ToolInput } from '@main/brain/tools/pavuTools';
import { listTasks } from '../tasksApi';
import { describeTask } from './describeTask';

const maximumOwnTasks = 30;
const maximumWaitingTasks = 15;
const recentDays = 14;
const saturday = 6;

type SpokenRange = ToolInput<'get_tasks'>['range'];

/** A range without a start takes in what is overdue. */
const queries: Record<SpokenRange, (today: string) => TaskQuery> = {
  today: (today) => ({ to: today, includeUndated: false }),
  tomorrow: (today) => ({ from: addDays(today, 1), to: addDays(today, 1), includeUndated: false }),
  // On a Saturday the week ends that same day: 2026-03-07 gives `to: '2026-03-07'`.
  this_week: (today) => ({ to: endOfWeek(today) }),
  this_month: (today) => ({ to: endOfMonth(today) }),
  overdue: (today) => ({ to: addDays(today, -1), includeUndated: false }),
  all_open: () => ({}),
  done_recently: (today) => ({ from: addDays(today, -recentDays), status: 'done' }),
};

export async function getTasks(range: SpokenRange): Promise<string> {
  const tasks = await listTasks(queries[range](formatLocalISODate()));
  const rangeName = range.replaceAll('_', ' ');
  if (tasks.length === 0) return `No tasks for ${rangeName}.`;
  // Cutting after the split keeps a long list of one kind from pushing out the other.
  const own = tasks.filter(({ isMine }) => isMine).slice(0, maximumOwnTasks);
  const waiting = tasks.filter(({ isMine }) => !isMine).slice(0, maximumWaitingTasks);
  return [
    ...block(`The user's tasks (${rangeName}):`, own),
    ...block('Waiting on others:', waiting),
    'Say them briefly, most urgent first; never read ids aloud.',
  ].join('\n\n');
}

/** The spoken week ends on Saturday. That of the tasks view ends on Sunday, and is meant to. */
function endOfWeek(today: string): string {
  return comingWeekday(today, saturday);
}

function block(heading: string, tasks: Task[]): string[] {
  // An empty group spreads to nothing, so neither its heading nor a blank paragraph appears.
  return tasks.length > 0 ? [[heading, ...tasks.map(describeTask)].join('\n')] : [];
}
