import { redactSecrets } from '@common/redactSecrets';
import { countSpokenWords, spokenLengthOf } from '@common/voice/spokenLength';
import { spokenWordsOf } from '@common/voice/voiceMarkup';
import { beginsWithReasoning, milestoneLineIn } from './narrationRules';
import type { TurnSpeech } from './turnSpeech';

const maximumReactionWords = 4;
const maximumPreambleCharacters = 170;

/**
 * Decides which of one round's streamed text is spoken, and when. The opening words wait until it is clear that no
 * drawing follows, whose own lines they would repeat. Once Pavu has acted or looked, all of a round's text waits for
 * the round's end, so that talk of screenshots and retries is not heard.
 */
export class RoundNarration {
  /** What was dropped as talk between steps. */
  droppedText = '';
  private readonly isHoldingNarration: boolean;
  private heldText = '';
  private hasReleasedHeldText = false;
  private preamble = '';
  private isPreambleSettled: boolean;

  constructor(
    private readonly speech: TurnSpeech,
    { isHoldingNarration, canDrawingFollow }: { isHoldingNarration: boolean; canDrawingFollow: boolean },
  ) {
    this.isHoldingNarration = isHoldingNarration;
    this.isPreambleSettled = isHoldingNarration || !canDrawingFollow;
  }

  /** Whether the brain has had its say. What it said before it looked or acted was not the answer yet. */
  get hasAnswered(): boolean {
    return this.isHoldingNarration ? this.hasReleasedHeldText : this.speech.hasSpoken;
  }

  onTextDelta(delta: string): void {
    if (this.isHoldingNarration) {
      this.heldText += delta;
    } else if (this.isPreambleSettled) {
      this.speech.emitText(delta);
    } else {
      this.preamble += delta;
      const isAnswer = spokenLengthOf(this.preamble) > maximumPreambleCharacters && !beginsWithReasoning(this.preamble);
      if (isAnswer) this.settlePreamble({ isBeforeDrawing: false });
    }
  }

  settlePreamble({ isBeforeDrawing }: { isBeforeDrawing: boolean }): void {
    if (this.isPreambleSettled) return;
    this.isPreambleSettled = true;
    const wordCount = countSpokenWords(this.preamble);
    if (isBeforeDrawing && wordCount > maximumReactionWords) {
      console.log(`🤫 Dropped ${wordCount} words of preamble before a drawing`);
    } else {
      this.speech.emitText(this.preamble);
    }
  }

  /** The held text is the answer, unless more steps follow. */
  end({ isBetweenSteps }: { isBetweenSteps: boolean }): void {
    if (isBetweenSteps) this.speakMilestone();
    if (this.heldText.trim()) this.speech.emitText(this.heldText);
    this.hasReleasedHeldText = spokenWordsOf(this.heldText) !== '';
    this.speech.flushSpeech();
  }

  /** Drops the text that is held so far, but for a short piece of news at its start. */
  speakMilestone(): void {
    const heldText = this.heldText.trim();
    this.heldText = '';
    if (!heldText) return;
    const line = milestoneLineIn(heldText);
    this.droppedText = heldText.slice(line?.length).trim();
    if (line) {
      this.speech.speakStep(line);
      console.log(`🗣️ Milestone between steps: "${redactSecrets(line)}"`);
    } else {
      console.log(`🤫 Held back ${heldText.length} chars of narration between steps`);
    }
  }
}
