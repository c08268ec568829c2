/*
 * Decides when a consolidation pass runs and keeps hold of the one that is running. A repeating
 * timer checks whether one is due, and a direct request skips the waiting times but not the check
 * that dreaming is allowed. Both ways meet in `dreamNow`, which owns the abort controller and the
 * `isDreaming` flag in the host's state.
 */
import type { CompanionState } from '@common/companion/companionState';
import { hourMs, minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { canDream } from '@common/memory/canDream';
import type { ModelClient } from '@main/brain/modelClient';
import { Timer } from '@main/shell/timing';
import type { MemoryHost } from '../memoryHost';
import { dreamOnce } from './dreamOnce';

const dreamCheckIntervalMs = 5 * minuteMs;
const dreamIdleThresholdMs = 15 * minuteMs;
/**
 * Serves twice: as the gap after the last mark and as the wait after a failure.
 */
const minimumTimeBetweenDreamsMs = 2 * hourMs;
const minimumEpisodesToDream = 3;

export interface DreamSchedulerHost {
  getState(): CompanionState;
  updateState(changes: Pick<CompanionState, 'isDreaming'>): void;
  buildActiveModelClient(): ModelClient | null;
  isTurnRunning(): boolean;
  lastTurnFinishedAt(): number;
}

/** Consolidates memory while the user is away, or at once when they ask for it. */
export class DreamScheduler {
  private readonly dreamCheckTimer = new Timer();
  private runningPass: AbortController | null = null;
  private lastFailedAt = 0;

  constructor(
    private readonly memory: MemoryHost,
    private readonly host: DreamSchedulerHost,
  ) {}

  start(): void {
    this.dreamCheckTimer.repeat(dreamCheckIntervalMs, () => void this.dreamIfDue());
  }

  stop(): void {
    this.dreamCheckTimer.stop();
    this.dropRunningPass();
  }

  /** What the pass has learned must be written neither to the next user's memory nor to one that was paused. */
  dropRunningPass(): void {
    // The field is not cleared here; `dreamNow` does that once the aborted pass has settled.
    this.runningPass?.abort();
  }

  async dreamNow(): Promise<void> {
    const modelClient = this.mayDream && this.host.buildActiveModelClient();
    if (!modelClient) return;

    // No await comes before `isDreaming` is set, so a second call made right after this one
    // already finds it in the state given to `canDream`.
    this.runningPass = new AbortController();
    const signal = AbortSignal.any([this.runningPass.signal, this.memory.untilNextEdit]);
    this.host.updateState({ isDreaming: true });
    try {
      const summary = await dreamOnce(this.memory.activeMemoryStore, modelClient, signal);
      console.log('🌙 Dreamed:', summary ? JSON.stringify(summary) : 'nothing new to consolidate');
    } catch (error) {
      // A pass that was aborted did not fail, so it starts no two-hour wait.
      if (!signal.aborted) this.lastFailedAt = Date.now();
      console.warn('⚠️ Dreaming failed:', errorMessage(error));
    }
    // Reached after a failure too, because the catch above swallows the error.
    this.runningPass = null;
    this.host.updateState({ isDreaming: false });
    await this.memory.refreshMemoryStats();
  }

  private get mayDream(): boolean {
    return !this.memory.isClearing && canDream(this.host.getState());
  }

  private async dreamIfDue(): Promise<void> {
    const isUserAway =
      !this.host.isTurnRunning() && Date.now() - this.host.lastTurnFinishedAt() >= dreamIdleThresholdMs;
    // A pass that fails leaves its moments, so the next check would pay for the same failure again.
    const hasFailedLately = Date.now() - this.lastFailedAt < minimumTimeBetweenDreamsMs;
    // The store is asked last, after the checks that need no waiting. `dreamNow` tests `mayDream`
    // again, as it may have changed meanwhile.
    if (isUserAway && !hasFailedLately && this.mayDream && (await this.hasEnoughGathered())) await this.dreamNow();
  }

  private async hasEnoughGathered(): Promise<boolean> {
    const store = this.memory.activeMemoryStore;
    try {
      const lastDreamAt = (await store.getLastDreamAt()) ?? 0;
      if (Date.now() - lastDreamAt < minimumTimeBetweenDreamsMs) return false;
      // Three moments are enough to decide, so no more are fetched.
      return (await store.getEpisodesSince(lastDreamAt, minimumEpisodesToDream)).length >= minimumEpisodesToDream;
    } catch (error) {
      console.warn('⚠️ Could not check whether to dream:', errorMessage(error));
      // A store that cannot be read counts as not due, and the next check asks again.
      return false;
    }
  }
}
