import { type NewTask, type Task, type TaskChanges, type TaskQuery, taskSchema } from '@common/meetings/task';
import { cloudJSONRequest, cloudWrite } from '@main/shell/cloud/cloudRequest';
import { pathSegment } from '@main/shell/pathSegment';
import { z } from 'zod';

const oneTask = z.object({ task: taskSchema }).transform(({ task }) => task);
const taskList = z.object({ items: z.array(taskSchema) }).transform(({ items }) => items);

const taskPath = (taskId: string) => `/tasks/${pathSegment(taskId)}`;

export function listTasks({ from, to, status = 'open', includeUndated = true }: TaskQuery = {}): Promise<Task[]> {
  const query = { from: from || undefined, to: to || undefined, status, includeUndated };
  return cloudJSONRequest('/tasks', taskList, { query });
}

export function createTask(task: NewTask): Promise<Task> {
  return cloudJSONRequest('/tasks', oneTask, { method: 'POST', body: task });
}

export async function updateTask(taskId: string, changes: TaskChanges): Promise<Task> {
  return cloudJSONRequest(taskPath(taskId), oneTask, { method: 'PATCH', body: changes });
}

export async function deleteTask(taskId: string): Promise<void> {
  await cloudWrite(taskPath(taskId), { method: 'DELETE' });
}

/** The tasks whose reminder is due by then and has not been delivered. */
export function listDueReminders(until: Date): Promise<Task[]> {
  return cloudJSONRequest('/tasks/reminders', taskList, { query: { until: until.toISOString() } });
}

export async function markReminderFired(taskId: string): Promise<void> {
  await cloudWrite(taskPath(taskId), { method: 'PATCH', body: { reminderFired: true } });
}
