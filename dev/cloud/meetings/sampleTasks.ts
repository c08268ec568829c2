/*
 * Lists the demo's starting tasks: the promises made in the sample meetings, then hand-written
 * ones dated around today so that some are overdue, due now or finished.
 */
import { formatLocalISODate } from '@common/dates';
import { addDays } from '@common/dayLabels';
import { dayMs } from '@common/durations';
import type { Task } from '@common/meetings/task';
import { sampleMeetings } from './sampleMeetings';
import { tasksOf } from './writeUp';

export function sampleTasks(): (Partial<Task> & Pick<Task, 'title'>)[] {
  // Counts calendar days, so 0 is today and -2 the day before yesterday.
  const inDays = (days: number) => addDays(formatLocalISODate(), days);
  const daysAgo = (days: number) => new Date(Date.now() - days * dayMs).toISOString();
  // The launch meeting yields three tasks and the design review one, while the failed call yields
  // none, so four come before the seven written here.
  return [
    ...sampleMeetings().flatMap(tasksOf),
    { title: 'Renew the passport', dueDate: inDays(-2), source: 'voice', notes: 'The photos are in the desk drawer' },
    { title: 'Answer Maya about the venue', dueDate: inDays(0), source: 'brief' },
    {
      title: 'Call the dentist',
      dueDate: inDays(1),
      remindAt: new Date(`${inDays(1)}T09:30`).toISOString(),
      source: 'voice',
    },
    { title: 'Read the comparison of standing desks', source: 'spark' },
    { title: 'Book the train to Lisbon', dueDate: inDays(12) },
    { title: 'Pay the electricity bill', status: 'done', dueDate: inDays(-1), completedAt: daysAgo(1) },
    { title: 'Return the library books', status: 'done', source: 'voice', completedAt: daysAgo(3) },
  ];
}
