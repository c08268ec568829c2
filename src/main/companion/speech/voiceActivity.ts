/*
 * Boils down push-to-talk, open speech, turns, the voice and watching to a single voice state in
 * the store. The getters read the parts live, but the stored state moves only when a recompute is
 * asked for, so code that changes one of these inputs has to call it. The same recompute keeps the
 * time of the last activity, from which the idle time is told.
 */
import { EventEmitter } from 'node:events';
import type { VoiceState } from '@common/companion/voiceState';
import type { WatchingPhase } from '@main/memory/watching/watchingFlow';
import type { CompanionParts } from '../companionParts';

/** What Pavu and the user are doing right now, and the one state that the orb shows for it. */
export class VoiceActivity extends EventEmitter<{ recomputed: [] }> {
  private lastActivityAt = Date.now();

  constructor(
    private readonly parts: CompanionParts<
      'store' | 'speechOutput' | 'zerirDictationManager' | 'turns' | 'handsFree' | 'watching'
    >,
  ) {
    super();
  }

  /** Push-to-talk is preparing or recording. */
  get isListeningNow(): boolean {
    const { isPreparingToRecord, isRecordingFromKeyboardShortcut } = this.parts.zerirDictationManager.getState();
    return isPreparingToRecord || isRecordingFromKeyboardShortcut;
  }

  /** Push-to-talk is listening, or waiting for its final words. */
  get isDictating(): boolean {
    return this.parts.zerirDictationManager.isDictationInProgress;
  }

  get watchingPhase(): WatchingPhase {
    return this.parts.watching.watchingPhase;
  }

  get isOpenSpeechDetected(): boolean {
    return this.parts.handsFree.isOpenSpeechDetected;
  }

  /** A turn runs or the voice speaks. */
  get isAnswering(): boolean {
    return this.parts.turns.isRunning || this.parts.speechOutput.isSpeaking;
  }

  get isAnsweringOrActing(): boolean {
    return this.isAnswering || this.parts.turns.isActingNow;
  }

  /**
   * Zero while anything goes on. If the state fell to idle at 10 s, a read at 14 s gives 4000.
   */
  get msSinceLastActivity(): number {
    return this.parts.store.getState().voiceState === 'idle' ? Date.now() - this.lastActivityAt : 0;
  }

  recomputeVoiceState(): void {
    const { store } = this.parts;
    const previous = store.getState().voiceState;
    const voiceState = this.deriveVoiceState();
    // The step from busy to idle also counts, so idle time starts at the end of the activity. A
    // recompute from idle to idle leaves the time alone.
    if (voiceState !== 'idle' || previous !== 'idle') this.lastActivityAt = Date.now();
    if (voiceState !== previous) store.updateState({ voiceState });
    // Sent after the store is up to date, and also when the state stayed the same.
    this.emit('recomputed');
  }

  /**
   * The order is the priority, as several can hold at once. A turn that acts while the voice
   * speaks shows 'acting'; one that speaks while still running shows 'responding'. Dictation that
   * has stopped recording but awaits its final words falls through to 'processing'.
   */
  private deriveVoiceState(): VoiceState {
    const { turns, speechOutput } = this.parts;
    if (this.isListeningNow || this.isOpenSpeechDetected) return 'listening';
    if (turns.isActingNow) return 'acting';
    if (speechOutput.isSpeaking) return 'responding';
    if (this.watchingPhase === 'watching') return 'watching';
    return this.watchingPhase === 'compiling' || turns.isRunning || this.isDictating ? 'processing' : 'idle';
  }
}
