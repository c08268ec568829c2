/*
 * Caches what the page has fetched of meetings, transcripts and tasks, in entries that hold a
 * value, a status and an error. The fetch functions start a request and hand it to load, which
 * marks the entry, waits, and writes the answer back through a callback. latestRequests sits
 * beside the store so that answers overtaken by a newer request, or by a change of user, are
 * dropped.
 */
import type { BridgeCallResult } from '@bridge/operationKinds';
import { dayMs } from '@common/durations';
import type { Meeting, MeetingDetail, TranscriptSegment } from '@common/meetings/meeting';
import type { Task, TaskQuery } from '@common/meetings/task';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { create } from 'zustand';

const listedDays = 365;
const maximumListedMeetings = 200;
export const unreachable = "Couldn't reach Pavu Cloud.";

export interface Loadable<Value> {
  /** Null before the first success. It stays through a later fetch, so that nothing blinks. */
  value: Value | null;
  /**
   * 'loading' means that there is no value yet. A refetch over an existing value, even an empty
   * list, shows as 'ready', and 'error' can come with an older value.
   */
  status: 'loading' | 'ready' | 'error';
  error: string | null;
}

export type LoadablesByKey<Value> = ReadonlyMap<string, Loadable<Value>>;

export interface RefusedTask {
  title: string;
  dueDate: string | null;
  error: string;
  /** No answer came, so it may be on the list after all. */
  isInDoubt: boolean;
}

interface MeetingsCache {
  meetings: Loadable<Meeting[]>;
  detailsById: LoadablesByKey<MeetingDetail>;
  transcriptsById: LoadablesByKey<TranscriptSegment[]>;
  tasksByQuery: LoadablesByKey<Task[]>;
  /** Typed, not added, and waiting to be put back into the field; the oldest first. */
  refusedTasks: RefusedTask[];
}

/**
 * Typed with never so that it fits an entry of any kind, and shared so that selectors can return
 * the same object each time.
 */
export const notLoaded: Loadable<never> = { value: null, status: 'loading', error: null };

const emptyCache: MeetingsCache = {
  meetings: notLoaded,
  detailsById: new Map(),
  transcriptsById: new Map(),
  tasksByQuery: new Map(),
  refusedTasks: [],
};

/** The page's copy of what the cloud holds. */
export const useMeetingsStore = create<MeetingsCache>(() => emptyCache);

/** By entry, the one request whose answer is still wanted. */
const latestRequests = new Map<string, Promise<unknown>>();

useCompanionStore.subscribe((current, previous) => {
  if (current.companionState?.account.userId === previous.companionState?.account.userId) return;
  // Requests still under way find themselves missing from this map when they are answered, and so
  // can't fill the next user's cache.
  latestRequests.clear();
  useMeetingsStore.setState(emptyCache);
});

export function fetchMeetings(): Promise<void> {
  const meetingsRange = { from: new Date(Date.now() - listedDays * dayMs).toISOString(), limit: maximumListedMeetings };
  return load<Meeting[]>('meetings', pavu.listMeetings(meetingsRange), (change) =>
    useMeetingsStore.setState(({ meetings }) => ({ meetings: change(meetings) })),
  );
}

export function fetchMeeting(meetingId: string): Promise<void> {
  // The prefix keeps a meeting's details and its transcript apart, since both are asked for by the
  // same id.
  return load<MeetingDetail>(`meeting ${meetingId}`, pavu.getMeeting(meetingId), (change) =>
    useMeetingsStore.setState(({ detailsById }) => ({ detailsById: changed(detailsById, meetingId, change) })),
  );
}

export function fetchTranscript(meetingId: string): Promise<void> {
  return load<TranscriptSegment[]>(`transcript ${meetingId}`, pavu.getMeetingTranscript(meetingId), (change) =>
    useMeetingsStore.setState((cache) => ({ transcriptsById: changed(cache.transcriptsById, meetingId, change) })),
  );
}

export function fetchTasks(query: TaskQuery): Promise<void> {
  const key = queryKey(query);
  return load<Task[]>(`tasks ${key}`, pavu.listTasks(query), (change) =>
    useMeetingsStore.setState(({ tasksByQuery }) => ({ tasksByQuery: changed(tasksByQuery, key, change) })),
  );
}

/**
 * The text follows the order of the fields, so two queries share an entry only if they list the
 * same fields in the same order.
 */
export function queryKey(query: TaskQuery): string {
  return JSON.stringify(query);
}

type Change<Value> = (entry: Loadable<Value>) => Loadable<Value>;

async function load<Value>(
  entryName: string,
  request: Promise<BridgeCallResult<Value | null>>,
  changeEntry: (change: Change<Value>) => void,
): Promise<void> {
  // Takes the place of an older request for the same entry, whose answer then fails the check
  // below.
  latestRequests.set(entryName, request);
  changeEntry(({ value }) => ({ value, status: value ? 'ready' : 'loading', error: null }));
  const answer = await request.catch(() => ({ ok: false, error: unreachable }) as const);
  if (latestRequests.get(entryName) !== request) return;
  latestRequests.delete(entryName);
  changeEntry(({ value }) => {
    if (!answer.ok) return { value, status: 'error', error: answer.error };
    // A null is an answer too: unlike a failure, it clears the old value.
    if (answer.value === null) return { value: null, status: 'error', error: 'This meeting is gone.' };
    return { value: answer.value, status: 'ready', error: null };
  });
}

function changed<Value>(entries: LoadablesByKey<Value>, key: string, change: Change<Value>): LoadablesByKey<Value> {
  return new Map(entries).set(key, change(entries.get(key) ?? notLoaded));
}
