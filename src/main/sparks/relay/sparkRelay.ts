import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { collapseWhitespace, cutTo } from '@common/text';
import { accountService } from '@main/shell/cloud/accountService';
import { Timer } from '@main/shell/timing';
import { desktop } from '@platform/desktop';
import { isLeftByAnotherUser } from '../manager/ownership';
import type { AgentRecord } from '../store/agentRecord';
import { logPreview } from '../tools/logPreview';
import {
  fetchPhoneReplies,
  fetchPhoneTasks,
  type PhoneReply,
  type PhoneTask,
  type SparkEventReport,
  sendSparkEvent,
} from './relayApi';

const REPLY_POLL_MS = 8 * secondMs;
const TASK_POLL_MS = 20 * secondMs;
const reportedTitleLength = 300;
const reportedTextLength = 2000;
const loggedTaskLength = 60;

export interface SparkRelayHost {
  hasWaitingSparks(): boolean;
  latestSummary(agentId: string): string | null;
  /** False when the message was dropped. */
  answer(agentId: string, text: string): boolean;
  canStartTask(): boolean;
  /** Gives whether Pavu or a new spark took it. */
  startTask(text: string): Promise<boolean>;
}

/** This computer's side of the phone app: it reports on sparks, and collects the answers and tasks typed there. */
export class SparkRelay {
  private readonly reportedKeys = new Map<string, string>();
  private readonly replyTimer = new Timer();
  private readonly taskTimer = new Timer();
  private isCollectingReplies = false;
  private isCollectingTasks = false;
  private wasSignedIn = false;

  constructor(private readonly host: SparkRelayHost) {}

  start(): void {
    if (this.taskTimer.isRunning) return;
    this.taskTimer.repeat(TASK_POLL_MS, this.collectTasks);
    accountService.on('change', this.followAccount);
    desktop().power.events.on('resume', this.collectTasks);
    this.followAccount();
  }

  dispose(): void {
    this.taskTimer.stop();
    this.replyTimer.stop();
    accountService.off('change', this.followAccount);
    desktop().power.events.off('resume', this.collectTasks);
  }

  /** Sends only what the phone shows, so the many steps of a working spark send nothing. */
  report(record: AgentRecord): void {
    if (!this.isOnline || isLeftByAnotherUser(record)) return;
    const report = this.reportOf(record);
    const { sparkId, status, question, title, placeId } = report;
    const key = [status, question, title, placeId].join('|');
    if (this.reportedKeys.get(sparkId) === key) return;

    this.reportedKeys.set(sparkId, key);
    sendSparkEvent(report).then(
      () => console.log(`📱 Spark ${sparkId} reported to Pavu Cloud: ${status}`),
      (error) => {
        this.reportedKeys.delete(sparkId);
        console.warn(`📱 Spark ${sparkId} not reported to Pavu Cloud: ${errorMessage(error)}`);
      },
    );
  }

  /** Answers are looked for only while some spark waits for one. */
  syncPolling(): void {
    if (!this.isOnline || !this.host.hasWaitingSparks()) this.replyTimer.stop();
    else if (!this.replyTimer.isRunning) this.replyTimer.repeat(REPLY_POLL_MS, () => void this.collect());
  }

  async collect(): Promise<void> {
    if (this.isCollectingReplies) return;
    this.isCollectingReplies = true;
    try {
      const replies = await fetchPhoneReplies();
      if (this.isOnline) for (const reply of replies) this.passOn(reply);
    } catch (error) {
      console.warn(`📱 Couldn't collect phone answers: ${errorMessage(error)}`);
    } finally {
      this.isCollectingReplies = false;
      this.syncPolling();
    }
  }

  /** Can take minutes: each task may wait for a pause. */
  readonly collectTasks = async (): Promise<void> => {
    if (this.isCollectingTasks || !this.isOnline || !this.host.canStartTask()) return;
    this.isCollectingTasks = true;
    try {
      const isSameUser = accountService.noteUser();
      for (const task of await fetchPhoneTasks()) if (isSameUser()) await this.startTask(task);
    } catch (error) {
      console.warn(`📱 Couldn't collect phone tasks: ${errorMessage(error)}`);
    } finally {
      this.isCollectingTasks = false;
    }
  };

  private get isOnline(): boolean {
    return this.taskTimer.isRunning && accountService.currentState.isSignedIn;
  }

  private readonly followAccount = (): void => {
    const { isSignedIn } = accountService.currentState;
    if (isSignedIn && !this.wasSignedIn) void this.collectTasks();
    this.wasSignedIn = isSignedIn;
    this.syncPolling();
  };

  private reportOf({ id, title, status, statusDetail, pendingQuestion, placeId }: AgentRecord): SparkEventReport {
    const question = status === 'needs_you' && pendingQuestion ? pendingQuestion.question : null;
    const failure = status === 'failed' ? statusDetail : null;
    const summary = status === 'done' ? this.host.latestSummary(id) : failure;
    return {
      sparkId: id,
      title: cutTo(title, reportedTitleLength),
      status,
      question: question && cutTo(question, reportedTextLength),
      summary: summary && cutTo(summary, reportedTextLength),
      placeId: placeId ?? undefined,
    };
  }

  private passOn({ sparkId, text }: PhoneReply): void {
    console.log(`📱 Answer from the phone for spark ${sparkId}`);
    if (!this.host.answer(sparkId, text)) console.warn(`📱 Spark ${sparkId} could not take the answer from the phone`);
  }

  /** Never fails, for the tasks behind this one have been handed over too. */
  private async startTask({ id, text }: PhoneTask): Promise<void> {
    console.log(`📱 Task from the phone: ${cutTo(collapseWhitespace(logPreview(text)), loggedTaskLength)}`);
    const warning = `📱 Task from the phone ${id} didn't start a spark`;
    try {
      if (!this.isOnline || !(await this.host.startTask(text))) console.warn(warning);
    } catch (error) {
      console.warn(`${warning}: ${errorMessage(error)}`);
    }
  }
}
