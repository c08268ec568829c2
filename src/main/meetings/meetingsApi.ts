/*
 * Sends the requests for meetings and for the voice profile, and hands back checked data. Most
 * schemas also unwrap the answer, so callers get the meeting or the list itself and not the object
 * around it. Meeting ids enter a path through one helper. Nothing is kept between calls, and
 * failures are passed on except for two that mean "not there", which become null.
 */
import { openAsBlob } from 'node:fs';
import { minuteMs, secondMs } from '@common/durations';
import { timeText } from '@common/fieldSchemas';
import {
  type Meeting,
  type MeetingDetail,
  type MeetingRange,
  meetingDetailSchema,
  meetingSchema,
  type TranscriptSegment,
  transcriptSegmentSchema,
} from '@common/meetings/meeting';
import { type VoiceProfile, voiceProfileSchema } from '@common/meetings/meetingsState';
import { CloudApiError, isNotFound } from '@main/shell/cloud/cloudErrors';
import { cloudJSONRequest, cloudWrite, forSameUser } from '@main/shell/cloud/cloudRequest';
import { pathSegment } from '@main/shell/pathSegment';
import { z } from 'zod';
import type { MeetingUpload } from './recording/meetingUpload';

/**
 * The timeouts grow with the work: sending a long recording may take ten minutes, a search or a
 * transcript thirty seconds.
 */
const uploadTimeoutMs = 10 * minuteMs;
const slowReadTimeoutMs = 30 * secondMs;
const voicePrintTimeoutMs = minuteMs;
const defaultListLimit = 50;
const defaultSearchLimit = 8;

const searchResultSchema = z.object({ title: z.string(), startedAt: timeText, snippet: z.string() });
export type MeetingSearchResult = z.infer<typeof searchResultSchema>;

/**
 * The tuple holds exactly one speaker, so naming two speakers takes two updates.
 */
export type MeetingChanges = { title: string } | { speakers: [{ id: string; label: string }] };

/**
 * Checks and unwraps in one go: `{ meeting: m }` comes out as `m`. The four schemas below follow
 * the same pattern.
 */
const oneMeeting = z.object({ meeting: meetingSchema }).transform(({ meeting }) => meeting);
const oneDetail = z.object({ meeting: meetingDetailSchema }).transform(({ meeting }) => meeting);
const meetingList = z.object({ items: z.array(meetingSchema) }).transform(({ items }) => items);
const searchResults = z.object({ results: z.array(searchResultSchema) }).transform(({ results }) => results);
const transcript = z.object({ segments: z.array(transcriptSegmentSchema) }).transform(({ segments }) => segments);

/**
 * `pathSegment` keeps an id to a single part of the path, so build paths with this helper and not
 * from the bare id.
 */
const meetingPath = (meetingId: string) => `/meetings/${pathSegment(meetingId)}`;

export async function uploadMeeting(upload: MeetingUpload): Promise<Meeting> {
  // The form is finished before the request begins, so a recording that can't be opened fails here
  // with nothing uploaded. The timeout below covers the request alone.
  const body = await forSameUser(() => uploadForm(upload));
  return cloudJSONRequest('/meetings', oneMeeting, { method: 'POST', body, timeoutMs: uploadTimeoutMs });
}

export function listMeetings({ from, to, limit = defaultListLimit }: MeetingRange = {}): Promise<Meeting[]> {
  // An empty bound is passed as undefined, just like a missing one, so it doesn't go out as an
  // empty date.
  return cloudJSONRequest('/meetings', meetingList, { query: { from: from || undefined, to: to || undefined, limit } });
}

export function searchMeetings(text: string, limit = defaultSearchLimit): Promise<MeetingSearchResult[]> {
  const query = { q: text || undefined, limit };
  return cloudJSONRequest('/meetings/search', searchResults, { query, timeoutMs: slowReadTimeoutMs });
}

/** Null when the cloud has no such meeting; any other failure is passed on. */
export async function getMeeting(meetingId: string): Promise<MeetingDetail | null> {
  try {
    // The await is needed inside the try: a promise returned directly would reject after the catch
    // was left, and a missing meeting would throw instead of giving null.
    return await cloudJSONRequest(meetingPath(meetingId), oneDetail);
  } catch (error) {
    if (isNotFound(error)) return null;
    throw error;
  }
}

export async function getMeetingTranscript(meetingId: string): Promise<TranscriptSegment[]> {
  return cloudJSONRequest(`${meetingPath(meetingId)}/transcript`, transcript, { timeoutMs: slowReadTimeoutMs });
}

export async function updateMeeting(meetingId: string, changes: MeetingChanges): Promise<Meeting> {
  // Only the given changes are sent, and the answer is the whole meeting as it stands afterwards.
  return cloudJSONRequest(meetingPath(meetingId), oneMeeting, { method: 'PATCH', body: changes });
}

/** Null when the cloud no longer holds the recording. */
export async function retryMeeting(meetingId: string): Promise<Meeting | null> {
  try {
    return await cloudJSONRequest(`${meetingPath(meetingId)}/retry`, oneMeeting, { method: 'POST' });
  } catch (error) {
    // Decided by the error's code and not its status, so any other refusal of a retry still
    // reaches the caller. Here too the catch works only because the request above is awaited.
    if (error instanceof CloudApiError && error.code === 'RECORDING_UNAVAILABLE') return null;
    throw error;
  }
}

export async function deleteMeeting(meetingId: string): Promise<void> {
  await cloudWrite(meetingPath(meetingId), { method: 'DELETE' });
}

export function getVoiceProfile(): Promise<VoiceProfile> {
  return cloudJSONRequest('/voice-profile', voiceProfileSchema);
}

export function enrollVoiceProfile(wav: Uint8Array): Promise<VoiceProfile> {
  // `Uint8Array.from` copies the bytes into an array with a buffer of its own, so the blob doesn't
  // depend on `wav`, which may be a view into a larger or shared buffer.
  const body = new Blob([Uint8Array.from(wav)], { type: 'audio/wav' });
  return cloudJSONRequest('/voice-profile', voiceProfileSchema, {
    method: 'POST',
    body,
    timeoutMs: voicePrintTimeoutMs,
  });
}

/**
 * The answer is the profile as it stands after the deletion, so it is read and checked, unlike in
 * `deleteMeeting`, which returns nothing.
 */
export function deleteVoiceProfile(): Promise<VoiceProfile> {
  return cloudJSONRequest('/voice-profile', voiceProfileSchema, { method: 'DELETE' });
}

/**
 * Apart from the audio, form fields can only hold text. Dates, numbers and flags are therefore
 * turned into strings, and lists into JSON.
 */
async function uploadForm(upload: MeetingUpload): Promise<FormData> {
  const { filePath, mimeType, title, keyterms } = upload;
  const form = new FormData();
  // The blob is read from the disk as it is sent, so hours of audio are never held in memory.
  const audio = await openAsBlob(filePath, { type: mimeType });
  // The file name follows the type: "audio/webm;codecs=opus" gives "meeting.webm", and a type
  // without "webm" in it gives "meeting.audio".
  form.set('audio', audio, mimeType.includes('webm') ? 'meeting.webm' : 'meeting.audio');
  // `toISOString` gives UTC and throws a RangeError for an invalid date, which ends the upload
  // before anything is sent. The local time zone is lost in it and goes along in a field of its
  // own.
  form.set('startedAt', new Date(upload.startedAt).toISOString());
  form.set('endedAt', new Date(upload.endedAt).toISOString());
  // Sent as whole seconds: 61.5 becomes "62".
  form.set('durationSeconds', String(Math.round(upload.durationSeconds)));
  form.set('timeZone', Intl.DateTimeFormat().resolvedOptions().timeZone);
  form.set('micActivity', JSON.stringify(upload.micActivity));
  form.set('isSystemAudioCaptured', String(upload.isSystemAudioCaptured));
  form.set('keepAudio', String(upload.keepAudio));
  // An empty title or an empty list of key terms is left out, so the cloud sees a missing field
  // and not an empty one.
  if (title) form.set('title', title);
  if (keyterms.length > 0) form.set('keyterms', JSON.stringify(keyterms));
  return form;
}
