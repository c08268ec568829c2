/*
 * Holds the cloud requests for the Desk, each as a typed function that builds its path under one
 * root. JSON answers are read through a schema, while plain writes give nothing back. Ids and
 * domains go through pathSegment, so that a slash or question mark in one cannot lead to another
 * path. Pictures take one more step: the download becomes a data URL, and a missing one becomes
 * null.
 */
import { type DeskAnswers, type DeskDecision, maximumOverviewTextLength } from '@common/desk/deskApproval';
import { type DeskOverview, deskOverviewSchema } from '@common/desk/deskState';
import {
  type DeskFile,
  type DeskHistoryPage,
  type DeskHistoryQuery,
  type DeskTask,
  type DeskTaskOptions,
  deskFileSchema,
  deskTaskSchema,
} from '@common/desk/deskTask';
import { secondMs } from '@common/durations';
import { absentUnless, textOrNull } from '@common/fieldSchemas';
import { isNotFound } from '@main/shell/cloud/cloudErrors';
import { cloudDownload, cloudJSONRequest, cloudWrite } from '@main/shell/cloud/cloudRequest';
import { pathSegment } from '@main/shell/pathSegment';
import { z } from 'zod';

const deskPath = '/me/desk';
/**
 * Applies to downloads of files; the pictures below pass no timeout of their own.
 */
const fileTimeoutMs = 30 * secondMs;

export const livePath = `${deskPath}/live`;

const liveSessionSchema = z.object({
  /** As the cloud settled it: the user may have typed a whole address. */
  site: z.string(),
  recipe: absentUnless(z.object({ id: z.string(), name: z.string() })),
  deskStatus: textOrNull,
});
export type LiveSession = z.infer<typeof liveSessionSchema>;

/**
 * The signal lets the caller abandon a read that is no longer wanted, and the length limit is the
 * one shared with the approval rules.
 */
export function readOverview(signal: AbortSignal): Promise<DeskOverview> {
  return cloudJSONRequest(deskPath, deskOverviewSchema, { signal, maximumTextLength: maximumOverviewTextLength });
}

export function createTask(text: string, { placeId, followUpOf }: DeskTaskOptions): Promise<DeskTask> {
  return cloudJSONRequest(`${deskPath}/tasks`, deskTaskSchema, { method: 'POST', body: { text, placeId, followUpOf } });
}

export function stopTask(taskId: string): Promise<void> {
  return cloudWrite(`${deskPath}/tasks/${pathSegment(taskId)}/stop`, { method: 'POST' });
}

export function postDecision(approvalId: string, decision: DeskDecision, answers?: DeskAnswers): Promise<void> {
  return cloudWrite(approvalPath(approvalId), { method: 'POST', body: { decision, answers } });
}

/** Gives the watch's open check, which may be one that was already under way. */
export async function startWatchCheck(thingId: string): Promise<DeskTask> {
  const path = `${deskPath}/watches/${pathSegment(thingId)}/check`;
  // The answer wraps the task in an object, so it is unwrapped here for the caller.
  return (await cloudJSONRequest(path, z.object({ task: deskTaskSchema }), { method: 'POST' })).task;
}

/** `null` stands for every site. */
export function deleteSite(domain: string | null): Promise<void> {
  // 'power.example' gives /me/desk/sites/power.example, while null gives /me/desk/sites and so
  // deletes them all. Callers must not let a missing value turn into null.
  return cloudWrite(`${deskPath}/sites${domain === null ? '' : `/${pathSegment(domain)}`}`, { method: 'DELETE' });
}

export function readHistory(query: DeskHistoryQuery): Promise<DeskHistoryPage> {
  return readPage('history', deskTaskSchema, query);
}

export function readFiles(query: DeskHistoryQuery): Promise<DeskHistoryPage<DeskFile>> {
  return readPage('files', deskFileSchema, query);
}

export function readFile(fileId: string): Promise<{ data: Buffer; mime: string }> {
  return cloudDownload(`${deskPath}/files/${pathSegment(fileId)}`, { timeoutMs: fileTimeoutMs });
}

export function readScreen(): Promise<string | null> {
  return readImage(`${deskPath}/screen`);
}

export function readApprovalScreenshot(approvalId: string): Promise<string | null> {
  return readImage(`${approvalPath(approvalId)}/screenshot`);
}

/** A page is taken over as it stands, so no guide can walk it. */
export function requestLiveSession(site: string, recipeId: string | null, page: boolean): Promise<LiveSession> {
  // With page set, a recipe id is left out even if one was given. Without it, a null id becomes
  // undefined, which JSON leaves out of the body.
  const body = page ? { site, page } : { site, recipe: recipeId ?? undefined };
  return cloudJSONRequest(livePath, liveSessionSchema, { method: 'POST', body });
}

export function jpegDataURL(base64: string): string {
  return `data:image/jpeg;base64,${base64}`;
}

/**
 * Shared by the decision and the screenshot, so both encode the id in the same way.
 */
function approvalPath(approvalId: string): string {
  return `${deskPath}/approvals/${pathSegment(approvalId)}`;
}

function readPage<Item>(list: string, item: z.ZodType<Item>, { q, before, filter }: DeskHistoryQuery) {
  // Empty text is treated as not given: a q of '' with a before of 'dt_sample3' sends only before.
  const query = { q: q || undefined, before: before || undefined, filter: filter || undefined };
  return cloudJSONRequest(`${deskPath}/${list}`, z.object({ items: z.array(item), nextCursor: textOrNull }), { query });
}

/** A data URL, or `null` when the Desk has no such picture. */
async function readImage(path: string): Promise<string | null> {
  try {
    return jpegDataURL((await cloudDownload(path)).data.toString('base64'));
  } catch (error) {
    // Only a 404 means that there is no picture. Other failures are thrown on, so that a lost
    // connection is not taken for an empty screen.
    if (isNotFound(error)) return null;
    throw error;
  }
}
