/*
 * Defines a user's task list as stored state and builds complete tasks from partial ones;
 * `makeTask` also fills in the demo's samples.
 */
import type { Task } from '@common/meetings/task';
import type { UserState } from '../frame/cloudStore';
import { shortId } from '../frame/shortId';
import { sampleTasks } from './sampleTasks';

export const cloudTasks: UserState<{ tasks: Task[] }> = {
  name: 'tasks',
  isKeptOnDisk: true,
  initial: (way) => ({ tasks: way === 'demo' ? sampleTasks().map(makeTask) : [] }),
};

/**
 * The given fields are spread last, so they win over the defaults, `id` and `createdAt` included.
 */
export function makeTask(fields: Partial<Task> & Pick<Task, 'title'>): Task {
  return {
    id: shortId('t'),
    status: 'open',
    dueDate: null,
    remindAt: null,
    reminderFiredAt: null,
    source: 'manual',
    meetingId: null,
    meetingTitle: null,
    isMine: true,
    ownerLabel: null,
    notes: null,
    createdAt: new Date().toISOString(),
    completedAt: null,
    ...fields,
  };
}
