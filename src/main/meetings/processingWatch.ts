/*
 * Polls the cloud for each meeting being written up, on a timer of its own, until it is ready or
 * has failed or 45 minutes are over. A check that settles nothing plans the next one, so two
 * checks of one watch never overlap. The `Watch` object in the map is also the proof that a check
 * still counts after its wait.
 */
import { EventEmitter } from 'node:events';
import { minuteMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { MeetingDetail } from '@common/meetings/meeting';
import { Timer } from '@main/shell/timing';
import { getMeeting } from './meetingsApi';

const processingPollIntervalMs = 5 * secondMs;
const afterFailureDelayMs = 2 * processingPollIntervalMs;
const processingWatchLimitMs = 45 * minuteMs;

interface Watch {
  title: string;
  endsAt: number;
  timer: Timer;
}

interface WatchEvents {
  change: [];
  /** The meeting as it was last read: ready, failed, or still processing when the time ran out. */
  ended: [MeetingDetail];
}

/** Asks after the meetings that the cloud is writing up, until each has an outcome. */
export class ProcessingWatch extends EventEmitter<WatchEvents> {
  private readonly watches = new Map<string, Watch>();

  get meetingIds(): string[] {
    return [...this.watches.keys()];
  }

  watchProcessing({ id, title }: { id: string; title: string }): void {
    // A repeated call must not push back the deadline or start a second timer.
    if (this.watches.has(id)) return;
    const watch = { title, endsAt: Date.now() + processingWatchLimitMs, timer: new Timer() };
    this.watches.set(id, watch);
    this.emit('change');
    this.checkAfter(processingPollIntervalMs, id, watch);
  }

  forget(meetingId: string): void {
    this.watches.get(meetingId)?.timer.stop();
    if (this.watches.delete(meetingId)) this.emit('change');
  }

  forgetAll(): void {
    // `meetingIds` is a fresh array, so `forget` can delete from the map during the loop.
    for (const meetingId of this.meetingIds) this.forget(meetingId);
  }

  private checkAfter(delayMs: number, meetingId: string, watch: Watch): void {
    watch.timer.start(delayMs, () => void this.check(meetingId, watch));
  }

  private async check(meetingId: string, watch: Watch): Promise<void> {
    // Null stands for a failed read and for a meeting that is gone. Both count as unsettled and
    // are asked about again after 10 seconds instead of 5.
    const meeting = await getMeeting(meetingId).catch((error) => {
      console.warn(`⚠️ Checking on a meeting failed: ${errorMessage(error)}`);
      return null;
    });
    // Compares the object and not just the id: the meeting may have been forgotten and watched
    // anew during the read, and then the new watch has its own timer.
    if (this.watches.get(meetingId) !== watch) return;

    const isUnsettled = !meeting || meeting.status === 'processing';
    if (isUnsettled && Date.now() < watch.endsAt) {
      this.checkAfter(meeting ? processingPollIntervalMs : afterFailureDelayMs, meetingId, watch);
      return;
    }
    // Comes before `ended`, so that listeners see a state without this meeting. If the last read
    // gave nothing, only `change` is sent.
    this.forget(meetingId);
    if (meeting) this.emit('ended', { ...meeting, title: meeting.title || watch.title });
  }
}
