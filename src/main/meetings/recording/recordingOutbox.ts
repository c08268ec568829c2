import { EventEmitter } from 'node:events';
import { existsSync } from 'node:fs';
import { hourMs, minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { Meeting } from '@common/meetings/meeting';
import { Timer } from '@main/shell/timing';
import { listMeetings, uploadMeeting } from '../meetingsApi';
import type { MeetingsManagerHost } from '../meetingsManagerHost';
import { finishRecording } from './finishRecording';
import type { RecordedMeeting, UnsentRecording } from './meetingUpload';
import { dropUnsent, keepLocalCopy, listUnsent, markUnsent, unmarkUnsent } from './recordingsFolder';

const firstRetryDelayMs = minuteMs;
const maximumRetryDelayMs = 6 * hourMs;
const maximumComparedMeetings = 20;

/**
 * Gets recordings to the cloud. A meeting cannot be held again, so one whose upload fails, or that a quit or a crash
 * cuts off, waits on disk and is sent later: only ever to the account that recorded it.
 */
export class RecordingOutbox extends EventEmitter<{ change: []; uploaded: [Meeting] }> {
  /** By file path, the recordings that are being made or sent right now. */
  private readonly inHand = new Set<string>();
  private readonly waiting = new Map<string, UnsentRecording>();
  private readonly retryTimer = new Timer();
  private retryDelayMs = firstRetryDelayMs;

  constructor(private readonly host: Pick<MeetingsManagerHost, 'isAvailable' | 'userId'>) {
    super();
  }

  get hasWaiting(): boolean {
    return this.waiting.size > 0;
  }

  /** Notes a running recording as it stands, for the next start, should this run never get to `send` or `drop` it. */
  expect(recording: UnsentRecording): void {
    this.inHand.add(recording.filePath);
    markUnsent({ ...recording, isUnfinished: true });
  }

  /** It will never be sent, even if Pavu ends right after this call. */
  drop(recording: RecordedMeeting): Promise<void> {
    this.inHand.delete(recording.filePath);
    return dropUnsent(recording);
  }

  /** Fails when this first try does. */
  send(recording: UnsentRecording): Promise<void> {
    markUnsent(recording);
    return this.withInHand(recording, () => this.deliver(recording, () => this.upload(recording)));
  }

  /** Takes up what an earlier run or sign-in left. A retry that is already planned keeps its time. */
  async sendWaiting(): Promise<void> {
    if (this.retryTimer.isRunning) return;
    // On a full disk a recording may be waiting without a record beside it.
    const known = new Map([...listUnsent().map((each) => [each.filePath, each] as const), ...this.waiting]);
    const due = [...known.values()].filter((each) => this.isOwnerSignedIn(each) && !this.inHand.has(each.filePath));
    await Promise.all(due.map((recording) => this.withInHand(recording, () => this.sendAgain(recording))));
  }

  /** The recordings stay on disk for their owner's return. */
  standDown(): void {
    this.retryTimer.stop();
    this.retryDelayMs = firstRetryDelayMs;
    this.waiting.clear();
  }

  private async withInHand({ filePath }: UnsentRecording, work: () => Promise<void>): Promise<void> {
    this.inHand.add(filePath);
    await work().finally(() => this.inHand.delete(filePath));
  }

  private async sendAgain(found: UnsentRecording): Promise<void> {
    try {
      const recording = found.isUnfinished ? await finishRecording(found) : found;
      if (!recording) return;
      this.requireOwner(recording);
      await this.deliver(recording, async () => (await findArrived(recording)) ?? this.upload(recording));
    } catch (error) {
      console.warn(`⚠️ Meeting upload failed again: ${errorMessage(error)}`);
    }
  }

  private async deliver(recording: UnsentRecording, reachCloud: () => Promise<Meeting>): Promise<void> {
    const { filePath, durationSeconds } = recording;
    try {
      const meeting = await reachCloud();
      await keepLocalCopy(meeting.id, recording);
      this.forget(recording);
      console.log(`🎙️ Meeting uploaded (${Math.round(durationSeconds / 60)} min): ${meeting.id}`);
      if (this.isOwnerSignedIn(recording)) this.emit('uploaded', meeting);
    } catch (error) {
      // Audio that was deleted meanwhile, by the user or for its age, can't be sent later either.
      if (!existsSync(filePath)) this.forget(recording);
      else if (this.isOwnerSignedIn(recording)) this.retryLater(recording);
      throw error;
    }
  }

  private async upload(recording: UnsentRecording): Promise<Meeting> {
    this.requireOwner(recording);
    return uploadMeeting(recording);
  }

  private requireOwner({ userId }: UnsentRecording): void {
    if (userId !== this.host.userId()) throw new Error('Its account is signed out.');
  }

  private forget(recording: UnsentRecording): void {
    unmarkUnsent(recording);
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
