import { z } from 'zod';
import { absentUnless, textOrNull, validItems } from '../fieldSchemas';

const madeFileSchema = z.object({
  id: z.string(),
  /** Its path on the Desk. */
  path: z.string(),
  size: z.number(),
  mime: z.string(),
  /** False when the file was too large to send back. */
  hasContent: z.boolean(),
  createdAt: z.string(),
});

/** A job, or one check of a place's watch. Times are ISO texts. */
export const deskTaskSchema = z.object({
  id: z.string(),
  /** "watch" for a check; any other kind is an ordinary job. */
  kind: z.string(),
  /** One of the open statuses, "done", or any other word for a task that ended unfinished. */
  status: z.string(),
  /** The request as it was given; its first line is the title. */
  text: z.string(),
  summary: textOrNull,
  placeId: absentUnless(z.string()),
  thingId: absentUnless(z.string()),
  /** A domain that the Desk has to be signed into for this job. */
  signInSite: absentUnless(z.string()),
  /** The kinds of action (buy, send, delete…) that the job may take on the user's accounts. */
  plan: absentUnless(z.object({ may: z.record(z.string(), z.boolean()) })),
  createdAt: z.string(),
  finishedAt: textOrNull,
  files: validItems(madeFileSchema),
});
export type DeskTask = z.infer<typeof deskTaskSchema>;

export const deskFileSchema = madeFileSchema.extend({ task: absentUnless(deskTaskSchema) });
export type DeskFile = z.infer<typeof deskFileSchema>;

const openTaskStatuses = new Set(['queued', 'started', 'working', 'needs_you']);

export function isOpenTask(task: DeskTask): boolean {
  return openTaskStatuses.has(task.status);
}

export function isWatchCheck(task: DeskTask): boolean {
  return task.kind === 'watch';
}

export interface DeskTaskOptions {
  placeId?: string;
  followUpOf?: string;
}

export interface DeskHistoryQuery {
  q?: string;
  before?: string;
  filter?: string;
}

export interface DeskHistoryPage<Item = DeskTask> {
  /** Newest first. */
  items: Item[];
  /** Passed back as `before` for the next page; `null` on the last one. */
  nextCursor: string | null;
}

export interface DeskFileContent {
  /** `null` for a file that is not text or too large to show. */
  text: string | null;
  mime: string;
}
