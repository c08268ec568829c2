/*
 * Turns the requests of pages and the app's actions into calls on the cloud and on the meetings
 * manager. What a page sends is treated as unknown: a query is repaired field by field, a
 * malformed id gets an empty answer without a request, and a task or voice print that doesn't fit
 * is refused with a message. Reads go straight to the API modules, while changes go through the
 * manager, so that its state and revision follow.
 */
import type { MeetingsAction } from '@common/actions/meetingsAction';
import { absentUnless, dateKey, shortText, textIfAny, trueUnlessFalse } from '@common/fieldSchemas';
import type { Handlers } from '@common/handlers';
import { taskStatuses } from '@common/meetings/task';
import { bytesPerSample, captureSampleRate } from '@common/voice/pcm';
import { cloudId, type PageCalls, placeCall, requireArgument } from '@main/shell/pageCalls';
import { z } from 'zod';
import { getMeeting, getMeetingTranscript, listMeetings } from './meetingsApi';
import type { MeetingsManager } from './meetingsManager';
import { listTasks } from './tasksApi';

const maximumListedMeetings = 200;
/**
 * At 32,000 bytes a second the limits below come to 160,000 and 2,880,000 bytes.
 */
const bytesPerSecond = captureSampleRate * bytesPerSample;
/** Wider than what the refusal asks for, so that a reading near either end is never turned away. */
const voicePrintBytes = { minimum: 5 * bytesPerSecond, maximum: 90 * bytesPerSecond };

/**
 * A bad field is left out on its own. The catch at the end is for a range that is no object at
 * all, such as undefined. A limit of 500 becomes 200.
 */
const meetingRange = z
  .object({
    from: textIfAny,
    to: textIfAny,
    limit: absentUnless(z.number().transform((limit) => Math.min(limit, maximumListedMeetings))),
  })
  .catch({});

/**
 * An unknown status falls back to 'open', so a page gets finished tasks only by asking for them.
 */
const taskQuery = z
  .object({
    from: absentUnless(dateKey),
    to: absentUnless(dateKey),
    status: z.enum([...taskStatuses, 'all']).catch('open'),
    includeUndated: trueUnlessFalse,
  })
  .catch({ status: 'open', includeUndated: true });

/**
 * Unlike the queries this has no fallback, because a guessed title or date would be stored.
 */
const typedTask = z.object({ title: shortText, dueDate: dateKey.nullable() });

export function meetingsCalls(
  manager: MeetingsManager,
): PageCalls<'listMeetings' | 'getMeeting' | 'getMeetingTranscript' | 'listTasks' | 'addTask' | 'enrollVoice'> {
  return {
    listMeetings: (_sender, range) => placeCall(() => listMeetings(meetingRange.parse(range))),
    getMeeting: (_sender, id) => placeCall(async () => (isCloudId(id) ? getMeeting(id) : null)),
    getMeetingTranscript: (_sender, id) => placeCall(async () => (isCloudId(id) ? getMeetingTranscript(id) : [])),
    listTasks: (_sender, query) => placeCall(() => listTasks(taskQuery.parse(query))),
    // The arguments are checked inside `placeCall`, so a refusal reaches the page as a failed
    // result, like an error from the cloud.
    addTask: (_sender, title, dueDate) =>
      placeCall(() => manager.addTaskOrFail(requireArgument(typedTask, { title, dueDate }, "That can't be a task."))),
    // Needs no `placeCall`: `manager.enrollVoice` already reports a failure as a message in its
    // result.
    enrollVoice: (_sender, wav) =>
      isVoicePrint(wav)
        ? manager.enrollVoice(wav)
        : { isEnrolled: false, message: 'The recording should be 15 to 60 seconds long.' },
  };
}

export function meetingsActions(manager: MeetingsManager): Handlers<MeetingsAction> {
  return {
    startMeetingNotes: ({ title }) => manager.start(title),
    stopMeetingNotes: () => manager.stop(),
    discardMeetingNotes: () => manager.discard(),
    renameMeeting: ({ meetingId, title }) => manager.renameMeeting(meetingId, title),
    labelMeetingSpeaker: ({ meetingId, speakerId, label }) => manager.labelSpeaker(meetingId, speakerId, label),
    deleteMeeting: ({ meetingId }) => manager.deleteMeeting(meetingId),
    retryMeeting: ({ meetingId }) => manager.retryMeeting(meetingId),
    // Gives null for a task that failed, where the `addTask` for pages tells why.
    addTask: (task) => manager.addTask(task),
    updateTask: ({ taskId, changes }) => manager.updateTask(taskId, changes),
    deleteTask: ({ taskId }) => manager.deleteTask(taskId),
    setMeetingsSettings: ({ changes }) => manager.setSettings(changes),
    deleteVoiceProfile: () => manager.deleteVoiceProfile(),
  };
}

function isCloudId(value: unknown): value is string {
  return cloudId.safeParse(value).success;
}

/**
 * Looks at the type and the size only. The size counts the WAV header, a difference far smaller
 * than the margin in the limits.
 */
function isVoicePrint(value: unknown): value is Uint8Array {
  const { minimum, maximum } = voicePrintBytes;
  return value instanceof Uint8Array && value.byteLength >= minimum && value.byteLength <= maximum;
}
