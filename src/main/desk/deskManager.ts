import { EventEmitter } from 'node:events';
import { isDeepStrictEqual } from 'node:util';
import { type DeskAnswers, type DeskDecision, incompleteApprovalNotice } from '@common/desk/deskApproval';
import { type DeskOverview, type DeskState, emptyDeskState } from '@common/desk/deskState';
import { type DeskTask, type DeskTaskOptions, isOpenTask, isWatchCheck } from '@common/desk/deskTask';
import { secondMs } from '@common/durations';
import type { AccountState } from '@common/shell/account';
import { accountService } from '@main/shell/cloud/accountService';
import { placeErrorText } from '@main/shell/cloud/cloudErrors';
import { Generation } from '@main/shell/generation';
import { SingleFlight } from '@main/shell/singleFlight';
import { Timer } from '@main/shell/timing';
import { createTask, deleteSite, postDecision, readOverview, startWatchCheck, stopTask } from './deskApi';
import { DeskLive } from './live/deskLive';
import { isWatchHit } from './watchReport';

const visibleRefreshMs = 3 * secondMs;
const backgroundRefreshMs = 90 * secondMs;

interface DeskEvents {
  change: [DeskState];
  /** A check that was seen under way has ended, whatever it found. */
  watchChecked: [DeskTask];
  watchHit: [DeskTask];
  /** Only for jobs given by voice: the result of a typed one is read in the tab. */
  taskFinished: [DeskTask];
}

/** Keeps the picture of the user's cloud computer fresh, steers it, and notices the news that is worth bringing up. */
export class DeskManager extends EventEmitter<DeskEvents> {
  readonly live = new DeskLive();

  private state = emptyDeskState;
  private userId: string | null = null;
  /** Aborts when its user leaves, so that a late answer can't bring their desk back. */
  private readonly session = new Generation();
  private readonly refreshInFlight = new SingleFlight();
  private isVisible = false;
  private readonly voiceTaskIds = new Set<string>();
  private readonly pollTimer = new Timer();

  constructor() {
    super();
    accountService.on('change', this.followAccount);
    this.userId = accountService.currentState.userId;
    this.schedule();
    void this.refresh();
  }

  get currentState(): DeskState {
    return this.state;
  }

  setVisible(isVisible: boolean): void {
    if (isVisible === this.isVisible) return;
    this.isVisible = isVisible;
    this.schedule();
    if (isVisible) void this.refresh();
  }

  /** Never fails: a failure shows as `error`, beside the last good overview. Concurrent callers share one request. */
  async refresh(): Promise<void> {
    const { signal } = this.session;
    if (!accountService.currentState.isSignedIn || signal.aborted) return;
    await this.refreshInFlight.run(() => this.read(signal));
  }

  async addTask(text: string, { fromVoice, ...options }: DeskTaskOptions & { fromVoice?: boolean }): Promise<DeskTask> {
    const { signal } = this.session;
    const task = await this.write(createTask(text, options));
    if (fromVoice && !signal.aborted) {
      this.voiceTaskIds.add(task.id);
      this.schedule();
    }
    return task;
  }

  async decide(approvalId: string, decision: DeskDecision, answers?: DeskAnswers): Promise<void> {
    const approval = this.state.overview?.approvals.find(({ id }) => id === approvalId);
    if (approval?.isIncomplete && decision.startsWith('allow')) throw new Error(incompleteApprovalNotice);
    return this.write(postDecision(approvalId, decision, answers));
  }

  stop(taskId: string): Promise<void> {
    return this.write(stopTask(taskId));
  }

  checkWatch(thingId: string): Promise<DeskTask> {
    return this.write(startWatchCheck(thingId));
  }

  /** `null` forgets every site. */
  forgetSite(domain: string | null): Promise<void> {
    return this.write(deleteSite(domain));
  }

  dispose(): void {
    accountService.off('change', this.followAccount);
    this.endSession();
    this.pollTimer.stop();
  }

  private async write<Result>(request: Promise<Result>): Promise<Result> {
    const result = await request;
    // A read that is already under way may have missed the write, so another follows it.
    void Promise.resolve(this.refreshInFlight.current).then(() => this.refresh());
    return result;
  }

  private schedule(): void {
    const isFollowed = this.isVisible || this.voiceTaskIds.size > 0;
    this.pollTimer.repeat(isFollowed ? visibleRefreshMs : backgroundRefreshMs, () => void this.refresh());
  }

  private async read(signal: AbortSignal): Promise<void> {
    try {
      const overview = await readOverview(signal);
      if (!signal.aborted) this.take(overview);
    } catch (failure) {
      const error = placeErrorText(failure);
      if (signal.aborted || error === this.state.error) return;
      console.log(`🖥️ Couldn't read the Desk: ${error}`);
      this.setState({ ...this.state, error });
    }
  }

  private take(overview: DeskOverview): void {
    const { overview: previous, error, revision } = this.state;
    if (error !== null || !isDeepStrictEqual(overview, previous)) {
      this.setState({ isAvailable: true, overview, error: null, revision: revision + 1 });
    }
    for (const check of newlyDoneChecks(previous, overview)) {
      this.emit('watchChecked', check);
      if (isWatchHit(check)) this.emit('watchHit', check);
    }
    this.followVoiceJobs(previous, overview);
  }

  private followVoiceJobs(previous: DeskOverview | null, { tasks }: DeskOverview): void {
    const followedCount = this.voiceTaskIds.size;
    for (const task of tasks) {
      if (!isOpenTask(task) && this.voiceTaskIds.delete(task.id)) this.emit('taskFinished', task);
    }
    // A job that ended while this computer slept may have left the overview unseen, and would keep the fast pace for good.
    for (const { id } of previous?.tasks ?? []) {
      if (!tasks.some((task) => task.id === id)) this.voiceTaskIds.delete(id);
    }
    if (this.voiceTaskIds.size < followedCount) this.schedule();
  }

  private readonly followAccount = ({ isSignedIn, userId }: AccountState): void => {
    const hasUserLeft = this.userId !== null && (!isSignedIn || userId !== this.userId);
    this.userId = isSignedIn ? userId : null;
    if (hasUserLeft) {
      this.endSession();
      this.session.advance();
      this.schedule();
      this.setState({ ...emptyDeskState, revision: this.state.revision + 1 });
    }
    void this.refresh();
  };

  private endSession(): void {
    this.session.end();
    this.refreshInFlight.abandon();
    this.voiceTaskIds.clear();
    this.live.dismiss();
  }

  private setState(state: DeskState): void {
    this.state = state;
    this.emit('change', state);
  }
}

/** A check has to have been seen unfinished: what ended while Pavu was closed is no news. */
function newlyDoneChecks(previous: DeskOverview | null, { tasks }: DeskOverview): DeskTask[] {
  const pending = previous?.tasks.filter((task) => isWatchCheck(task) && task.status !== 'done') ?? [];
  return tasks.filter((task) => task.status === 'done' && pending.some(({ id }) => id === task.id));
}
