import { redactSecrets } from '@common/redactSecrets';
import { countWords } from '@common/text';
import { recordingTools } from '../tools/toolGroups';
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
  private readonly isHoldingNarration: boolean;
  private heldText = '';
  private preamble = '';
  private isPreambleSettled: boolean;

  constructor(
    private readonly speech: TurnSpeech,
    { isHoldingNarration, canDrawingFollow }: { isHoldingNarration: boolean; canDrawingFollow: boolean },
  ) {
    this.isHoldingNarration = isHoldingNarration;
    this.isPreambleSettled = isHoldingNarration || !canDrawingFollow;
  }

  onTextDelta(delta: string): void {
    if (this.isHoldingNarration) {
      this.heldText += delta;
    } else if (this.isPreambleSettled) {
      this.speech.emitText(delta);
    } else {
      this.preamble += delta;
      const isAnswer = this.preamble.length > maximumPreambleCharacters && !beginsWithReasoning(this.preamble);
      if (isAnswer) this.settlePreamble({ isBeforeDrawing: false });
    }
  }

  settlePreamble({ isBeforeDrawing }: { isBeforeDrawing: boolean }): void {
    if (this.isPreambleSettled) return;
    this.isPreambleSettled = true;
    const wordCount = countWords(this.preamble);
    if (isBeforeDrawing && wordCount > maximumReactionWords) {
      console.log(`🤫 Dropped ${wordCount} words of preamble before a drawing`);
    } else {
      this.speech.emitText(this.preamble);
    }
  }

  end(upcomingTools: string[]): void {
    if (this.heldText.trim()) {
      const isBetweenSteps = upcomingTools.some((name) => !recordingTools.has(name));
      if (isBetweenSteps) this.speakMilestone();
      else this.speech.emitText(this.heldText);
    }
    this.speech.flushSpeech();
    if (upcomingTools.length > 0) this.speech.closeSentence();
  }

  private speakMilestone(): void {
    const line = milestoneLineIn(this.heldText);
    if (line) {
      this.speech.speakStep(line);
      console.log(`🗣️ Milestone between steps: "${redactSecrets(line)}"`);
    } else {
      console.log(`🤫 Held back ${this.heldText.trim().length} chars of narration between steps`);
    }
  }
}
