import { redactSecrets } from '@common/redactSecrets';
import { collapseWhitespace, cutTo } from '@common/text';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import { matchPacingWord, type PacingWord, pacedForSpeech } from '@main/voice/listening/pacingWords';
import type { CompanionParts } from '../companionParts';
import type { HeardDetails } from './heardDetails';
import { bareWakeWordPattern, checkInPattern, thatWasWrongPattern } from './phrases';

const bareWakeWordReplies = ['yeah?', "i'm here.", "what's up?"] as const;
const maximumFollowUpLength = 300;

/** Decides who takes the user's words. The brain gets those that nobody else does. */
export class HeardRouter {
  private bareWakeWordCounter = 0;

  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'account'
      | 'activity'
      | 'earlyTurn'
      | 'turns'
      | 'turnReporter'
      | 'speaker'
      | 'interruptions'
      | 'watching'
      | 'whisperControls'
    >,
  ) {}

  /** The final words of a press. */
  handleHeard(text: string, { confidence = null, isStopDeferred }: HeardDetails): void {
    const { store, earlyTurn, turns } = this.parts;
    store.updateState({ lastTranscript: text });
    const certainty = confidence === null ? '' : ` (confidence ${confidence.toFixed(2)})`;
    console.log(`🗣️ Heard: ${redactSecrets(text)}${certainty}`);

    const early = earlyTurn.judge(text, isStopDeferred);
    if (early.isAnswered) return;
    const isTaken =
      (isStopDeferred && this.checkInOrStop(text)) ||
      this.parts.whisperControls.takeHeardWords(text) ||
      this.answerBareWakeWord(text) ||
      this.flagLastTurn(text) ||
      this.followPacingWord(text) ||
      this.parts.watching.tryStartWatchingFromSpeech(text, 'push_to_talk');
    if (isTaken) return;
    const { turnId } = early;
    void turns.runUserTurn(text, { kind: 'user', trigger: 'push_to_talk', turnId, heardConfidence: confidence });
  }

  /** No words came. An early answer then stands, and a task that was left running keeps its voice. */
  handleNothingHeard(line: string): void {
    const { earlyTurn, turns, speaker } = this.parts;
    if (earlyTurn.isAwaitingFinalWords) return;
    if (turns.isRunning) speaker.speakAside(line);
    else speaker.speakStandalone(line);
  }

  /** A pill under a drawing is answered as if the user had just said it. */
  handleFollowUp(pillText: string): void {
    const { account, activity, interruptions, turns } = this.parts;
    const question = cutTo(collapseWhitespace(pillText), maximumFollowUpLength);
    if (!question || !account.isSignedIn) return;
    if (activity.isAnswering) interruptions.stopEverything('new-question');
    console.log(`💬 Follow-up pill: ${redactSecrets(question)}`);
    void turns.runUserTurn(question, { kind: 'user', trigger: 'follow_up' });
  }

  /** Gives whether the words were one. */
  followPacingWord(text: string): boolean {
    const word = matchPacingWord(text);
    if (word) this.handlePacingWord[word]();
    return word !== null;
  }

  private readonly handlePacingWord: Record<PacingWord, () => void> = {
    stop: () => {
      console.log('✋ Stopped by a word');
      this.parts.interruptions.stopEverything('escape');
    },
    repeat: () => this.repeatLastReply("i haven't said anything yet."),
    slower: () => {
      setSetting('speechPace', 'slower');
      this.repeatLastReply("okay, i'll take it slower.");
    },
    faster: () => {
      setSetting('speechPace', 'normal');
      this.parts.speaker.speakStandalone('okay, back to normal.');
    },
    'go-on': () => void this.parts.turns.runUserTurn('go on.', { kind: 'user', trigger: 'nudge' }),
  };

  private repeatLastReply(lineWithoutOne: string): void {
    const { turns, speaker } = this.parts;
    speaker.speakStandalone(pacedForSpeech(turns.lastReplyText, getSetting('speechPace')) || lineWithoutOne);
  }

  private checkInOrStop(text: string): boolean {
    const { turns, speaker, interruptions } = this.parts;
    if (!turns.isRunning) return false;
    if (!checkInPattern.test(text) && !bareWakeWordPattern.test(text)) {
      interruptions.stopEverything('new-question');
      return false;
    }
    speaker.speakAside('still here, still on it.');
    console.log('🗣️ A check-in mid-task: answering aside, the task goes on');
    return true;
  }

  private answerBareWakeWord(text: string): boolean {
    if (!bareWakeWordPattern.test(text)) return false;
    const reply = bareWakeWordReplies[this.bareWakeWordCounter++ % bareWakeWordReplies.length];
    this.parts.speaker.speakStandalone(reply ?? bareWakeWordReplies[0]);
    return true;
  }

  private flagLastTurn(text: string): boolean {
    if (!thatWasWrongPattern.test(text)) return false;
    const wasFlagged = this.parts.turnReporter.flagLastTurn(text);
    this.parts.speaker.speakStandalone(
      wasFlagged ? 'noted, sorry about that.' : "noted. there's nothing recent to flag, but i'll do better.",
    );
    return true;
  }
}
