/*
 * Keeps a user's meetings from upload to write-up. `add` stores a meeting as processing and notes
 * the time; no timer runs, so it moves on when someone calls `catchUp`, which gives each meeting
 * whose time is up its outcome. A `MeetingBook` holds no data of its own but changes the two state
 * objects it is given. Tasks carry copies of the meeting's title and speaker labels, which the
 * book's methods keep in step.
 */
import type { Meeting, MeetingDetail } from '@common/meetings/meeting';
import type { Task } from '@common/meetings/task';
import type { UserState } from '../frame/cloudStore';
import { notFound } from '../frame/replies';
import { shortId } from '../frame/shortId';
import { makeTask } from './cloudTasks';
import type { ReceivedUpload } from './receivedUpload';
import { sampleMeetings, sampleWriteUp } from './sampleMeetings';
import { type StoredMeeting, tasksOf, type WriteUp } from './writeUp';

const untitled = 'New meeting';

interface CloudMeetings {
  meetings: StoredMeeting[];
  uploads: ReceivedUpload[];
  /** How the next meetings end; when it has run out they get the sample write-up. */
  script: (WriteUp | { failure: string })[];
  /** How long a meeting stays "processing". */
  processingMs: number;
  /** By meeting id, since when. */
  processing: Map<string, number>;
}

export const cloudMeetings: UserState<CloudMeetings> = {
  name: 'meetings',
  // Called for a fresh state, so the arrays and the map must be new each time.
  initial: (way) => ({
    meetings: way === 'demo' ? sampleMeetings() : [],
    uploads: [],
    script: [],
    processingMs: 3000,
    processing: new Map(),
  }),
};

/** One user's meetings together with the task list that they feed. */
export class MeetingBook {
  /**
   * Both are kept as objects, not as their arrays: `remove` replaces `meetings` and `tasks`, and
   * other holders of the same objects must see that.
   */
  constructor(
    private readonly state: CloudMeetings,
    private readonly list: { tasks: Task[] },
  ) {}

  get newestFirst(): StoredMeeting[] {
    // `toSorted` returns a copy, so the stored order stays as added.
    return this.state.meetings.toSorted((a, b) => b.startedAt.localeCompare(a.startedAt));
  }

  find(meetingId: string | undefined): StoredMeeting {
    const meeting = this.state.meetings.find(({ id }) => id === meetingId);
    if (!meeting) throw notFound('Meeting');
    return meeting;
  }

  add(upload: ReceivedUpload): StoredMeeting {
    const { title = untitled, startedAt, endedAt, durationSeconds, keepAudio } = upload;
    const meeting: StoredMeeting = {
      id: shortId('m'),
      title,
      status: 'processing',
      startedAt,
      endedAt,
      durationSeconds,
      writeUp: null,
      failureReason: null,
      hasRecording: keepAudio,
    };
    this.state.uploads.push(upload);
    this.state.meetings.push(meeting);
    this.process(meeting);
    return meeting;
  }

  /**
   * Also starts a retry: the old failure is cleared and the wait begins anew.
   */
  process(meeting: StoredMeeting): void {
    meeting.status = 'processing';
    meeting.failureReason = null;
    this.state.processing.set(meeting.id, Date.now());
  }

  /** Ends the processing that has had its time. */
  catchUp(): void {
    const { processing, processingMs } = this.state;
    for (const [meetingId, since] of processing) {
      // With 3000 ms, a meeting begun at 10000 is skipped at 12999 and finished at 13000.
      if (Date.now() - since < processingMs) continue;
      processing.delete(meetingId);
      this.finish(this.find(meetingId));
    }
  }

  rename(meeting: StoredMeeting, title: string): void {
    meeting.title = title;
    // The title is copied into each task, so the copies must change with it.
    for (const task of this.tasksFrom(meeting)) task.meetingTitle = title;
  }

  nameSpeaker(meeting: StoredMeeting, speakerId: string, label: string): void {
    const speaker = meeting.writeUp?.speakers.find(({ id }) => id === speakerId);
    if (!speaker) throw notFound('Speaker');
    // Tasks know their owner by label, not by speaker id, so they are matched against the old
    // label before it is overwritten below.
    for (const task of this.tasksFrom(meeting)) {
      if (task.ownerLabel === speaker.label) task.ownerLabel = label;
    }
    speaker.label = label;
    speaker.suggestedName = null;
  }

  remove(meeting: StoredMeeting): void {
    this.state.meetings = this.state.meetings.filter((other) => other !== meeting);
    // Must go along with the meeting: `catchUp` looks up each id left here, and `find` would throw
    // a 404 for a missing one.
    this.state.processing.delete(meeting.id);
    this.list.tasks = this.list.tasks.filter(({ meetingId }) => meetingId !== meeting.id);
  }

  listed(meeting: StoredMeeting): Meeting {
    const { id, title, status, startedAt, endedAt, durationSeconds, writeUp } = meeting;
    // Counts just the user's own open tasks, while `detailed` returns the meeting's tasks whoever
    // owns them and whether or not they are done.
    const openTaskCount = this.tasksFrom(meeting).filter((task) => task.isMine && task.status === 'open').length;
    return { id, title, status, startedAt, endedAt, durationSeconds, openTaskCount, speakers: writeUp?.speakers ?? [] };
  }

  detailed(meeting: StoredMeeting): MeetingDetail {
    return {
      ...this.listed(meeting),
      summary: meeting.writeUp?.summary ?? null,
      decisions: meeting.writeUp?.decisions ?? [],
      tasks: this.tasksFrom(meeting),
      failureReason: meeting.failureReason,
    };
  }

  private finish(meeting: StoredMeeting): void {
    // Scripted outcomes are used up in order, one for each finished processing, retries included.
    const outcome = this.state.script.shift() ?? sampleWriteUp();
    if ('failure' in outcome) {
      meeting.status = 'failed';
      meeting.failureReason = outcome.failure;
      return;
    }
    meeting.status = 'ready';
    meeting.writeUp = outcome;
    // A title given at upload or by renaming is kept; just the placeholder gives way.
    if (meeting.title === untitled) meeting.title = outcome.title;
    // Comes last because `tasksOf` reads the meeting, which by now has its write-up and title.
    this.list.tasks.push(...tasksOf(meeting).map(makeTask));
  }

  /**
   * A new array of the same task objects, so changing a task in it changes the list.
   */
  private tasksFrom({ id }: StoredMeeting): Task[] {
    return this.list.tasks.filter(({ meetingId }) => meetingId === id);
  }
}
