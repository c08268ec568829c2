import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { redactedExcerpt } from '@common/redactSecrets';
import { cutTo } from '@common/text';
import { cloudWrite } from '@main/shell/cloud/cloudRequest';
import { Timer } from '@main/shell/timing';
import { desktop } from '@platform/desktop';
import type { TurnReport } from './turnReport';

const maximumQueued = 200;
const flushAtCount = 10;
const flushAfterMs = 20 * secondMs;
const batchSize = 50;
const requestTimeoutMs = 8 * secondMs;
const recentReportCount = 50;
const maximumFlagLength = 200;
const loggedQuestionLength = 80;

/** One account's reports. Another account gets a fresh record, so that not even a send that fails late reaches it. */
interface Outbox {
  userId: string | null;
  queue: TurnReport[];
  recent: TurnReport[];
}

/** Sends turn reports to the cloud in batches, so that no turn waits on it, and keeps the latest at hand. */
export class TurnReporter {
  private outbox: Outbox = { userId: null, queue: [], recent: [] };
  private isSignedIn = false;
  private isSending = false;
  private isStopped = false;
  private readonly flushTimer = new Timer();

  /** Newest last. */
  get recentTurnReports(): readonly TurnReport[] {
    return this.outbox.recent;
  }

  /** Reports outlast a sign-out only for the user who made them. */
  followUser(userId: string | null): void {
    this.isSignedIn = userId !== null;
    if (userId !== null && userId !== this.outbox.userId) this.outbox = { userId, queue: [], recent: [] };
  }

  /** `userId` is whoever was signed in when the turn began. */
  record(report: TurnReport, userId: string | null): void {
    if (userId !== this.outbox.userId) return;
    this.outbox.recent = [...this.outbox.recent, report].slice(-recentReportCount);
    this.enqueue(report);
  }

  /** Sends the newest report again with the user's complaint. Gives whether there was one. */
  flagLastTurn(complaint: string): boolean {
    const last = this.outbox.recent.pop();
    if (!last) return false;
    this.record({ ...last, userFlag: cutTo(complaint, maximumFlagLength) }, this.outbox.userId);
    console.log(`🚩 User flagged the last turn: ${redactedExcerpt(last.userText, loggedQuestionLength)}`);
    return true;
  }

  /** One last send, which the quit does not wait for. */
  stop(): void {
    this.isStopped = true;
    void this.flush();
  }

  private enqueue(report: TurnReport): void {
    if (!this.isSignedIn) return;
    this.outbox.queue = [...this.outbox.queue, report].slice(-maximumQueued);
    if (this.outbox.queue.length >= flushAtCount) void this.flush();
    else this.scheduleFlush();
  }

  private scheduleFlush(): void {
    if (this.isStopped || this.flushTimer.isRunning || this.outbox.queue.length === 0) return;
    this.flushTimer.start(flushAfterMs, () => void this.flush());
  }

  private async flush(): Promise<void> {
    const { outbox } = this;
    this.flushTimer.stop();
    if (this.isSending || !this.isSignedIn || outbox.queue.length === 0) return;

    const batch = outbox.queue.splice(0, batchSize);
    const turns = batch.map((report) => ({ ...report, appVersion: desktop().app.version }));
    this.isSending = true;
    try {
      await cloudWrite('/me/turns', { method: 'POST', body: { turns }, timeoutMs: requestTimeoutMs });
    } catch (error) {
      outbox.queue = [...batch, ...outbox.queue].slice(0, maximumQueued);
      console.warn('⚠️ Turn report not sent:', errorMessage(error));
    }
    this.isSending = false;
    this.scheduleFlush();
  }
}
