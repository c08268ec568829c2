import { z } from 'zod';
import { changesTo, dateKey, shortText, textOrNull, timeText, utcTime } from '../fieldSchemas';

export const maximumTaskTitleLength = 300;

export const taskStatuses = ['open', 'done', 'dismissed'] as const;
type TaskStatus = (typeof taskStatuses)[number];

export const taskSources = ['meeting', 'voice', 'brief', 'spark', 'manual'] as const;
export type TaskSource = (typeof taskSources)[number];

/** An item of the user's task list. `dueDate` is a local date key; the other times are ISO texts. */
export const taskSchema = z.object({
  id: z.string(),
  title: z.string(),
  status: z.enum(taskStatuses),
  dueDate: textOrNull,
  /** One that can't be read counts as none: it would go off at once. */
  remindAt: timeText.nullable().catch(null),
  reminderFiredAt: textOrNull,
  source: z.enum(taskSources).catch('manual'),
  meetingId: textOrNull,
  meetingTitle: textOrNull,
  /** False for a task that the user is waiting on someone else for. */
  isMine: z.boolean(),
  ownerLabel: textOrNull,
  notes: textOrNull,
  createdAt: z.string(),
  completedAt: textOrNull,
});
export type Task = z.infer<typeof taskSchema>;

export type NewTask = Pick<Task, 'title' | 'dueDate' | 'notes' | 'remindAt' | 'source'>;

/** "unconfirmed" when no answer came, so that the task may be on the list or not. */
export type AddOutcome = 'added' | 'unconfirmed';

export const taskChangesSchema = changesTo(
  z.object({
    title: shortText,
    notes: z.string().nullable(),
    dueDate: dateKey.nullable(),
    status: z.enum(taskStatuses),
    remindAt: utcTime.nullable(),
  }),
);
export type TaskChanges = z.infer<typeof taskChangesSchema>;

export interface TaskQuery {
  /** Date keys, both ends included. */
  from?: string;
  to?: string;
  /** "open" unless given. */
  status?: TaskStatus | 'all';
  /** True unless given. */
  includeUndated?: boolean;
}
