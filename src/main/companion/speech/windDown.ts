/*
 * Tidies up after an exchange in timed steps. Scheduling waits for the voice to end, gives way to
 * a new exchange or to watching, and otherwise starts the timers for the orb and the caption; the
 * orb's return may then start the fade of a transient overlay.
 */
import { Timer } from '@main/shell/timing';
import type { CompanionParts } from '../companionParts';

const speakingPollMs = 200;
const lingerBeforeReturningHomeMs = 2500;
const captionLingerMs = 3500;
/**
 * Counted from the orb's return: 2500 + 1200 puts the fade at 3700 ms, just after the caption
 * clears at 3500.
 */
export const transientFadeDelayMs = 1200;

/** After Pavu has spoken: the orb goes home, the caption clears, and an overlay shown only for this fades away. */
export class WindDown {
  private readonly speakingPoll = new Timer();
  private readonly returnHomeTimer = new Timer();
  private readonly captionClearTimer = new Timer();
  private readonly fadeTimer = new Timer();

  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'speechOutput'
      | 'overlayWindowManager'
      | 'activity'
      | 'turns'
      | 'speaker'
      | 'overlay'
      | 'handsFree'
      | 'watching'
    >,
  ) {}

  scheduleWindDown(): void {
    const { speechOutput, activity, turns, speaker, handsFree, watching } = this.parts;
    // Looks again every 200 ms until the voice is done. While a turn runs there is no polling, and
    // the check below returns, so winding down then takes a later call.
    if (speechOutput.isSpeaking && !turns.isRunning) {
      this.speakingPoll.start(speakingPollMs, () => this.scheduleWindDown());
      return;
    }
    if (this.hasNextExchangeBegun) return;
    // Watching keeps its own caption, so pending timers are stopped before they could clear it.
    if (activity.watchingPhase !== 'idle') {
      this.cancelWindDownTimers();
      watching.showWatchingCaption();
      return;
    }
    handsFree.resetOpenConversationIdleTimer();
    this.returnHomeTimer.start(lingerBeforeReturningHomeMs, () => this.returnHome());
    this.captionClearTimer.start(captionLingerMs, () => speaker.clearCaption());
  }

  /** A fade that is already pending stays; it looks again when its time comes. */
  cancelWindDownTimers(): void {
    this.returnHomeTimer.stop();
    this.captionClearTimer.stop();
  }

  /**
   * Also ends the speech poll and the pending fade, which cancelling the wind-down leaves running.
   */
  stop(): void {
    this.cancelWindDownTimers();
    this.speakingPoll.stop();
    this.fadeTimer.stop();
  }

  private returnHome(): void {
    const { store, overlayWindowManager, overlay } = this.parts;
    overlayWindowManager.sendEvent({ type: 'returnHome' });
    // An overlay that is not transient, or one in an open conversation, stays up.
    if (!overlay.isOverlayTransient || store.getState().isInOpenConversation) return;
    this.fadeTimer.start(transientFadeDelayMs, () => {
      // A question may have begun during the delay, and it needs the overlay.
      if (!this.hasNextExchangeBegun) overlay.hideTransientOverlay();
    });
  }

  private get hasNextExchangeBegun(): boolean {
    return this.parts.turns.isRunning || this.parts.activity.isDictating;
  }
}
