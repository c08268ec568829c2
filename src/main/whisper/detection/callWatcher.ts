/*
 * Looks every few seconds for a call in front of the user and emits callSeen when one turns up
 * that was not there lately. The offer is a separate state: polling never sets it, showOffer does,
 * and it goes away by itself after ten seconds or through dismissOffer.
 */
import { EventEmitter } from 'node:events';
import { minuteMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { CallOffer } from '@common/whisper/whisperState';
import { Timer } from '@main/shell/timing';
import { type DetectedCall, detectCall } from './detectCall';

const callPollMs = 7 * secondMs;
/**
 * Every sighting starts this time anew. Looking away for 90 seconds leaves the call known; after
 * more than two minutes it counts as new.
 */
const callGoneMs = 2 * minuteMs;
const offerMs = 10 * secondMs;

/** Notices each call once, however often the user looks away from it, and holds the offer to whisper on it. */
export class CallWatcher extends EventEmitter<{ callSeen: [DetectedCall]; change: [] }> {
  private currentOffer: CallOffer | null = null;
  /**
   * Makes the first call ever seen a new one.
   */
  private lastCallSeenAt = -Infinity;
  private isPolling = false;
  private readonly pollTimer = new Timer();
  private readonly offerTimer = new Timer();

  get offer(): CallOffer | null {
    return this.currentOffer;
  }

  start(): void {
    if (!this.pollTimer.isRunning) this.pollTimer.repeat(callPollMs, () => void this.poll());
  }

  stop(): void {
    this.pollTimer.stop();
    this.dismissOffer();
  }

  showOffer(appName: string): void {
    this.currentOffer = { appName, shownAt: Date.now() };
    this.offerTimer.start(offerMs, () => this.dismissOffer());
    this.emit('change');
  }

  dismissOffer(): void {
    this.offerTimer.stop();
    // With no offer up there is nothing to report, so stop emits no needless change.
    if (!this.currentOffer) return;
    this.currentOffer = null;
    this.emit('change');
  }

  private async poll(): Promise<void> {
    // A check can outlast the seven seconds. Two at once could both find the same call new.
    if (this.isPolling) return;
    this.isPolling = true;
    try {
      const call = await detectCall();
      // The watcher may have been stopped during the wait, and must then stay silent.
      if (!call || !this.pollTimer.isRunning) return;
      // Has to be worked out before the next line overwrites the time.
      const isNewCall = Date.now() - this.lastCallSeenAt > callGoneMs;
      this.lastCallSeenAt = Date.now();
      if (isNewCall) this.emit('callSeen', call);
    } catch (error) {
      console.warn('⚠️ Call detection failed:', errorMessage(error));
    } finally {
      this.isPolling = false;
    }
  }
}
