import { minuteMs } from '@common/durations';
import { type NewTask, type Task, type TaskChanges, type TaskQuery, taskSchema } from '@common/meetings/task';
import { isAnswerLost } from '@main/shell/cloud/cloudErrors';
import { cloudJSONRequest, cloudWrite } from '@main/shell/cloud/cloudRequest';
import { pathSegment } from '@main/shell/pathSegment';
import { z } from 'zod';

const oneTask = z.object({ task: taskSchema }).transform(({ task }) => task);
const taskList = z.object({ items: z.array(taskSchema) }).transform(({ items }) => items);

/** The cloud's clock is not this computer's. */
const clockToleranceMs = minuteMs;

const taskPath = (taskId: string) => `/tasks/${pathSegment(taskId)}`;

export function listTasks({ from, to, status = 'open', includeUndated = true }: TaskQuery = {}): Promise<Task[]> {
  const query = { from: from || undefined, to: to || undefined, status, includeUndated };
  return cloudJSONRequest('/tasks', taskList, { query });
}

/** When the answer is lost, the list may still tell that the task arrived. */
export async function createTask(task: NewTask): Promise<Task> {
  const sentAt = Date.now();
  try {
    return await cloudJSONRequest('/tasks', oneTask, { method: 'POST', body: task });
  } catch (error) {
    // Should the list fail too, the first failure is the one to tell.
    const listed = isAnswerLost(error) ? await listTasks().catch(() => []) : [];
    const arrived = listed.find(
      (each) => isMadeFrom(task, each) && Date.parse(each.createdAt) >= sentAt - clockToleranceMs,
    );
    if (!arrived) throw error;
    return arrived;
  }
}

function isMadeFrom(asked: NewTask, task: Task): boolean {
  const reminderTime = ({ remindAt }: NewTask) => remindAt && Date.parse(remindAt);
  return task.title === asked.title && task.dueDate === asked.dueDate && reminderTime(task) === reminderTime(asked);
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
