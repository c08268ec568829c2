/*
 * Gives components live entries of the meetings store. Each exported hook has useFetch ask for the
 * data and returns what the cache holds now, so a component may first get notLoaded or an older
 * value, and renders again when the answer arrives.
 */
import type { Meeting, MeetingDetail, TranscriptSegment } from '@common/meetings/meeting';
import type { Task, TaskQuery } from '@common/meetings/task';
import { useCompanionState } from '@renderer/shared/companionStore';
import { useEffect, useEffectEvent } from 'react';
import {
  fetchMeeting,
  fetchMeetings,
  fetchTasks,
  fetchTranscript,
  type Loadable,
  notLoaded,
  queryKey,
  useMeetingsStore,
} from './meetingsStore';

export function useMeetingsList(): Loadable<Meeting[]> {
  useFetch('', fetchMeetings);
  return useMeetingsStore((cache) => cache.meetings);
}

export function useMeetingDetail(meetingId: string): Loadable<MeetingDetail> {
  useFetch(meetingId, () => fetchMeeting(meetingId));
  // The fallback must be one shared object: a new one on every call would look like a change each
  // time.
  return useMeetingsStore((cache) => cache.detailsById.get(meetingId) ?? notLoaded);
}

export function useMeetingTranscript(meetingId: string): Loadable<TranscriptSegment[]> {
  useFetch(meetingId, () => fetchTranscript(meetingId));
  return useMeetingsStore((cache) => cache.transcriptsById.get(meetingId) ?? notLoaded);
}

export function useTaskList(query: TaskQuery): Loadable<Task[]> {
  // The text stays equal when a caller builds an equal query on each render, so no needless fetch
  // follows.
  const key = queryKey(query);
  useFetch(key, () => fetchTasks(query));
  return useMeetingsStore((cache) => cache.tasksByQuery.get(key) ?? notLoaded);
}

function useMeetingsRevision(): number {
  return useCompanionState((state) => state.meetings.revision) ?? 0;
}

/** Fetches on first use, for every new key, and after every change that the main process reports. */
function useFetch(key: string, fetchEntry: () => Promise<void>): void {
  const revision = useMeetingsRevision();
  // Calls the newest fetchEntry without depending on it. It is a new function on every render, and
  // as a dependency it could refetch endlessly.
  const fetchNow = useEffectEvent(() => void fetchEntry());
  useEffect(() => fetchNow(), [key, revision]);
}
