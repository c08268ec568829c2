/*
 * Serves a user's tasks over HTTP: listing, due reminders, creation, change and deletion. Each
 * handler works directly on the array kept in the store for the signed-in user, so edits made in
 * place are the stored state. Bodies and queries must fit strict schemas, and an id that matches
 * no task is answered with not found.
 */
import { dateKey, nonBlankText } from '@common/fieldSchemas';
import { type Task, taskSources, taskStatuses } from '@common/meetings/task';
import { z } from 'zod';
import { notFound, readBody, readQuery, reply } from '../frame/replies';
import type { CloudContext, RouteGroup } from '../frame/routeGroup';
import { cloudTasks, makeTask } from './cloudTasks';

const taskFields = z.strictObject({
  title: nonBlankText,
  notes: z.string().nullable(),
  dueDate: z.iso.date().nullable(),
  remindAt: z.iso.datetime().nullable(),
});
const newTask = taskFields.extend({ source: z.enum(taskSources) });
const taskChanges = taskFields.extend({ status: z.enum(taskStatuses), reminderFired: z.literal(true) }).partial();

const taskQuery = z.strictObject({
  from: dateKey.optional(),
  to: dateKey.optional(),
  status: z.enum([...taskStatuses, 'all']),
  includeUndated: z.stringbool(),
});
const reminderQuery = z.strictObject({ until: z.iso.datetime() });

export const taskRoutes: RouteGroup = ({ api, store }) => {
  const tasksOf = (context: CloudContext) => store.of(cloudTasks, context.var.user.id).tasks;
  function namedTask(context: CloudContext): Task {
    const task = tasksOf(context).find(({ id }) => id === context.req.param('id'));
    if (!task) throw notFound('Task');
    return task;
  }

  api.get('/tasks', (context) => {
    const query = readQuery(context, taskQuery);
    const items = tasksOf(context).filter((task) => matches(task, query));
    // filter has already made a new array, so sorting leaves the stored order alone. '9999' puts
    // undated tasks last.
    return reply({ items: items.sort((a, b) => (a.dueDate ?? '9999').localeCompare(b.dueDate ?? '9999')) });
  });

  api.get('/tasks/reminders', (context) => {
    const until = Date.parse(readQuery(context, reminderQuery).until);
    const isDue = ({ status, remindAt, reminderFiredAt }: Task) =>
      status === 'open' && remindAt !== null && !reminderFiredAt && Date.parse(remindAt) <= until;
    return reply({ items: tasksOf(context).filter(isDue) });
  });

  api.post('/tasks', async (context) => {
    const task = makeTask(await readBody(context, newTask));
    tasksOf(context).push(task);
    return reply({ task });
  });

  api.patch('/tasks/:id', async (context) => {
    const { reminderFired, ...changes } = await readBody(context, taskChanges);
    const task = Object.assign(namedTask(context), changes);
    const now = new Date().toISOString();
    if (changes.status) task.completedAt = changes.status === 'done' ? now : null;
    // Setting remindAt, even to null, forgets that the old reminder fired. reminderFired is
    // applied afterwards, so it wins if both are sent.
    if (changes.remindAt !== undefined) task.reminderFiredAt = null;
    if (reminderFired) task.reminderFiredAt = now;
    return reply({ task });
  });

  api.delete('/tasks/:id', (context) => {
    const tasks = tasksOf(context);
    // namedTask throws for an unknown id; otherwise indexOf would give -1 and splice would remove
    // the last task.
    tasks.splice(tasks.indexOf(namedTask(context)), 1);
    return reply({ deleted: true });
  });
};

function matches({ status, dueDate }: Task, query: z.infer<typeof taskQuery>): boolean {
  if (query.status !== 'all' && status !== query.status) return false;
  if (dueDate === null) return query.includeUndated;
  // An absent bound is replaced by the due date itself, which always passes. Both ends count, and
  // ISO dates sort correctly as plain text.
  return dueDate >= (query.from ?? dueDate) && dueDate <= (query.to ?? dueDate);
}
