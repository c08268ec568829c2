import { redactedExcerpt } from '@common/redactSecrets';
import { Confirmation } from '@main/brain/turn/confirmation';
import { environmentVariable } from '@main/shell/environment';
import { matchPacingWord } from '@main/voice/listening/pacingWords';
import { isWhisperOn } from '../availability';
import type { CompanionParts } from '../companionParts';
import { newTurnId } from '../turn/turnRecord';
import type { HeardDetails } from './heardDetails';
import { bareWakeWordPattern, thatWasWrongPattern } from './phrases';
import { sameWords, wordsOf } from './words';

const loggedLength = 60;

interface Attempt {
  text: string;
  turnId: string;
  startedAt: number;
  keyUpAt: number | null;
  confirmation: Confirmation;
  onHeard?: () => void;
}

/** Either the early answer stands, or the final words need a turn: under the dropped one's id, so they count once. */
type Verdict = { isAnswered: true } | { isAnswered: false; turnId?: string };

/**
 * People stop speaking before they let go of the keys. Pavu starts to answer in that pause, with its voice and its
 * drawing held back, and lets the answer out if the final words turn out the same. Whatever would change something
 * waits for that too.
 */
export class EarlyTurn {
  private readonly isEarlyTurnEnabled = environmentVariable('PAVU_EARLY_TURN') !== '0';
  private attempt: Attempt | null = null;

  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'speechOutput'
      | 'speaker'
      | 'latencyTracer'
      | 'brainSettings'
      | 'turns'
      | 'turnMemory'
      | 'interruptions'
      | 'lasso'
      | 'screenContext'
    >,
  ) {}

  get isAwaitingFinalWords(): boolean {
    return this.attempt !== null;
  }

  handleWordsSoFar(text: string): void {
    if (this.attempt?.keyUpAt === null && wordsOf(text).length > wordsOf(this.attempt.text).length) {
      this.dropEarlyTurn('more words came');
    }
    this.parts.turnMemory.prefetchMemory(text);
  }

  handleUtteranceSettled(text: string, { confidence, isStopDeferred }: HeardDetails): void {
    const { speechOutput, latencyTracer, turns, turnMemory } = this.parts;
    turnMemory.prefetchMemory(text, { isForced: true });
    const reason = this.reasonToWait(text, isStopDeferred);
    if (reason) {
      console.log(`🏃 Early turn skipped, waiting for key-up: ${reason}`);
      return;
    }
    const turnId = newTurnId();
    const confirmation = new Confirmation();
    this.attempt = { text, turnId, startedAt: Date.now(), keyUpAt: null, confirmation };
    latencyTracer.begin();
    speechOutput.hold();
    console.log(`🏃 Early turn: answering "${redactedExcerpt(text, loggedLength)}" before key-up`);
    void turns.runUserTurn(text, {
      kind: 'user',
      trigger: 'push_to_talk',
      turnId,
      heardConfidence: confidence,
      confirmation,
    });
  }

  /** The wait that the user feels counts from the pause when there was one, and otherwise from now. */
  handleKeysUp(): void {
    if (this.attempt) {
      this.attempt.keyUpAt = Date.now();
      this.parts.latencyTracer.mark('keyUp');
    } else {
      this.parts.latencyTracer.begin();
    }
  }

  judge(finalText: string, isStopDeferred: boolean): Verdict {
    const { attempt } = this;
    if (!attempt) return { isAnswered: false };
    const areWordsSame = sameWords(finalText, attempt.text);
    if (areWordsSame && !this.parts.lasso.isPending && !isStopDeferred) {
      const keyUpMs = (attempt.keyUpAt ?? Date.now()) - attempt.startedAt;
      const finalWordsMs = Date.now() - attempt.startedAt;
      console.log(`🏃 Early turn confirmed: key up after ${keyUpMs}ms, final words after ${finalWordsMs}ms`);
      this.letAnswerOut();
      return { isAnswered: true };
    }
    const excerpt = redactedExcerpt(finalText, loggedLength);
    this.dropEarlyTurn(areWordsSame ? 'a lasso was drawn' : `the final words differ: "${excerpt}"`);
    this.parts.latencyTracer.begin();
    return { isAnswered: false, turnId: attempt.turnId };
  }

  handleDictationCancelled(): void {
    if (this.attempt) this.dropEarlyTurn('the recording was cancelled');
  }

  /** An attempt that is still open now will get no final words. */
  handleDictationEnded(): void {
    if (!this.attempt) return;
    console.log('🏃 Early turn kept: no final transcript came after key-up');
    this.letAnswerOut();
  }

  /** Stopping the voice ends its hold, but even an apology must not be spoken over a user who is still asking. */
  holdVoiceAgain(): void {
    if (this.attempt) this.parts.speechOutput.hold();
  }

  /** An answer that is finished but still held may yet be dropped, and must then leave nothing in memory. */
  onceHeard(keepAnswer: () => void): void {
    if (this.attempt) this.attempt.onHeard = keepAnswer;
    else keepAnswer();
  }

  /** Whatever stops the turn takes its answer along, so the final words can no longer confirm it. */
  forget(): void {
    this.attempt = null;
  }

  private letAnswerOut(): void {
    const { attempt } = this;
    this.attempt = null;
    this.parts.speaker.release();
    attempt?.confirmation.give();
    attempt?.onHeard?.();
  }

  private dropEarlyTurn(reason: string): void {
    const { screenContext, interruptions } = this.parts;
    console.log(`🏃 Early turn dropped: ${reason}`);
    screenContext.putEarlyScreenCaptureBack();
    interruptions.stopEverything('new-question');
  }

  private reasonToWait(text: string, isStopDeferred: boolean): string | null {
    const { store, turns, brainSettings } = this.parts;
    if (!this.isEarlyTurnEnabled) return 'PAVU_EARLY_TURN=0';
    if (isStopDeferred) return 'Pavu is mid-action';
    if (this.attempt) return 'one is already running';
    if (turns.isRunning) return 'a turn is still running';
    if (isWhisperOn(store.getState())) return 'Whisper is on';
    if (isAnsweredWithoutBrain(text.trim())) return 'a pacing word, the wake word or "that was wrong"';
    return brainSettings.buildActiveModelClient() ? null : 'no brain to ask';
  }
}

function isAnsweredWithoutBrain(text: string): boolean {
  return !text || bareWakeWordPattern.test(text) || thatWasWrongPattern.test(text) || matchPacingWord(text) !== null;
}
