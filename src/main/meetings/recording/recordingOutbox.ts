import { EventEmitter } from 'node:events';
import { existsSync } from 'node:fs';
import { hourMs, minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { Meeting } from '@common/meetings/meeting';
import { Timer } from '@main/shell/timing';
import { listMeetings, uploadMeeting } from '../meetingsApi';
import type { MeetingsManagerHost } from '../meetingsManagerHost';
import type { UnsentRecording } from './meetingUpload';
import { keepLocalCopy, listUnsent, markUnsent, unmarkUnsent } from './recordingsFolder';

const firstRetryDelayMs = minuteMs;
const maximumRetryDelayMs = 6 * hourMs;
const maximumComparedMeetings = 20;

/**
 * Gets finished recordings to the cloud. A meeting cannot be held again, so one whose upload fails, or is cut off by a
 * quit, waits on disk and is sent later: only ever to the account that recorded it.
 */
export class RecordingOutbox extends EventEmitter<{ change: []; uploaded: [Meeting] }> {
  /** By file path. */
  private readonly sending = new Set<string>();
  private readonly waiting = new Map<string, UnsentRecording>();
  private readonly retryTimer = new Timer();
  private retryDelayMs = firstRetryDelayMs;

  constructor(private readonly host: Pick<MeetingsManagerHost, 'isAvailable' | 'userId'>) {
    super();
  }

  get hasWaiting(): boolean {
    return this.waiting.size > 0;
  }

  /** Fails when this first try does. */
  send(recording: UnsentRecording): Promise<void> {
    markUnsent(recording);
    return this.deliver(recording, () => this.upload(recording));
  }

  /** Takes up what an earlier run or sign-in left. A retry that is already planned keeps its time. */
  async sendWaiting(): Promise<void> {
    if (this.retryTimer.isRunning) return;
    // On a full disk a recording may be waiting without a record beside it.
    const known = new Map([...listUnsent().map((each) => [each.filePath, each] as const), ...this.waiting]);
    const due = [...known.values()].filter((each) => this.isOwnerSignedIn(each) && !this.sending.has(each.filePath));
    await Promise.all(due.map((recording) => this.sendAgain(recording)));
  }

  /** The recordings stay on disk for their owner's return. */
  standDown(): void {
    this.retryTimer.stop();
    this.retryDelayMs = firstRetryDelayMs;
    this.waiting.clear();
  }

  private async sendAgain(recording: UnsentRecording): Promise<void> {
    try {
      await this.deliver(recording, async () => (await findArrived(recording)) ?? this.upload(recording));
    } catch (error) {
      console.warn(`⚠️ Meeting upload failed again: ${errorMessage(error)}`);
    }
  }

  private async deliver(recording: UnsentRecording, reachCloud: () => Promise<Meeting>): Promise<void> {
    const { filePath, durationSeconds } = recording;
    this.sending.add(filePath);
    try {
      const meeting = await reachCloud();
      await keepLocalCopy(meeting.id, recording);
      await this.forget(recording);
      console.log(`🎙️ Meeting uploaded (${Math.round(durationSeconds / 60)} min): ${meeting.id}`);
      if (this.isOwnerSignedIn(recording)) this.emit('uploaded', meeting);
    } catch (error) {
      // Audio that was deleted meanwhile, by the user or for its age, can't be sent later either.
      if (!existsSync(filePath)) await this.forget(recording);
      else if (this.isOwnerSignedIn(recording)) this.retryLater(recording);
      throw error;
    } finally {
      this.sending.delete(filePath);
    }
  }

  private async upload(recording: UnsentRecording): Promise<Meeting> {
    if (recording.userId !== this.host.userId()) throw new Error('Its account is signed out.');
    return uploadMeeting(recording);
  }

  private async forget(recording: UnsentRecording): Promise<void> {
    await unmarkUnsent(recording);
    if (!this.waiting.delete(recording.filePath)) return;
    if (!this.hasWaiting) this.standDown();
    this.emit('change');
  }

  /** Ever more rarely, since each try may send hours of sound. */
  private retryLater(recording: UnsentRecording): void {
    this.waiting.set(recording.filePath, recording);
    this.emit('change');
    if (this.retryTimer.isRunning) return;
    this.retryTimer.start(this.retryDelayMs, () => void this.sendWaiting());
    this.retryDelayMs = Math.min(2 * this.retryDelayMs, maximumRetryDelayMs);
  }

  private isOwnerSignedIn({ userId }: UnsentRecording): boolean {
    return this.host.isAvailable() && userId === this.host.userId();
  }
}

/** An upload can arrive although its answer is lost, and a second one would make a second meeting. */
async function findArrived({ startedAt, endedAt }: UnsentRecording): Promise<Meeting | undefined> {
  const [from, to] = [startedAt, endedAt].map((time) => new Date(time).toISOString());
  const meetings = await listMeetings({ from, to, limit: maximumComparedMeetings });
  return meetings.find((meeting) => Date.parse(meeting.startedAt) === startedAt);
}
