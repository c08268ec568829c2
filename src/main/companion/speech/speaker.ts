import { spokenWordsOf } from '@common/voice/voiceMarkup';
import { CaptionPacer, type SentenceTiming, trimCaption } from '@main/voice/speech/captionPacer';
import type { CompanionParts } from '../companionParts';

/** Gives words to the voice and keeps the caption in step with it. */
export class Speaker {
  private readonly captionPacer = new CaptionPacer(
    (caption) => this.setCaption(trimCaption(caption)),
    () => this.parts.earlyTurn.isAwaitingFinalWords,
  );
  /** The answer or scripted line that the caption follows, with its voice cues. */
  private captionedText = '';
  /** Audio of earlier utterances belongs to an earlier caption. */
  private captionFirstUtteranceId = 0;
  private lastSaidText = '';

  constructor(
    private readonly parts: CompanionParts<'store' | 'speechOutput' | 'activity' | 'windDown' | 'earlyTurn'>,
  ) {}

  /** The last answer or scripted line, also when its caption has gone. */
  get lastSaid(): string {
    return this.lastSaidText;
  }

  /** A scripted line outside a turn. `clip` is a ready recording of exactly these words. */
  speakStandalone(text: string, clip?: Uint8Array): void {
    const { speechOutput, activity, windDown } = this.parts;
    windDown.cancelWindDownTimers();
    this.startNewCaption();
    this.appendCaption(text);
    if (clip) speechOutput.speakClip(clip, text);
    else speechOutput.speakText(text);
    activity.recomputeVoiceState();
    windDown.scheduleWindDown();
  }

  /** A line slipped into the answer that is being spoken. */
  speakAside(text: string): void {
    const gap = /\S$/.test(this.captionedText) ? ' ' : '';
    this.speakMore(`${gap}${text} `);
    this.parts.speechOutput.endLine();
  }

  speakMore(text: string): void {
    this.parts.speechOutput.appendText(text);
    this.appendCaption(text);
  }

  startNewCaption(): void {
    this.captionFirstUtteranceId = this.parts.speechOutput.nextUtteranceIdToQueue;
    this.clearCaption();
  }

  /** The caption stays as far as the voice got, and cues for later words are dropped. */
  abandonCaption(): void {
    this.captionedText = '';
    this.captionPacer.reset();
  }

  /** A caption that nobody speaks. */
  showCaption(caption: string): void {
    this.abandonCaption();
    this.setCaption(caption);
  }

  clearCaption(): void {
    this.showCaption('');
  }

  /** Fires just before the voice reaches that character of the spoken words; drops when the caption is abandoned. */
  scheduleAtSpokenOffset(offset: number, fire: (timing: SentenceTiming) => void, drop?: () => void): void {
    this.captionPacer.scheduleCue(offset, fire, drop);
  }

  /** Lets out the voice of an early turn, and the beats that go with its first words. */
  release(): void {
    this.parts.speechOutput.release();
    this.captionPacer.fireDueCues();
  }

  handleUtteranceStarted(utteranceId: number, captionLength: number | null, durationMs: number | null): void {
    if (utteranceId >= this.captionFirstUtteranceId) this.captionPacer.utteranceStarted(captionLength, durationMs);
  }

  handleSpeakingChange(isSpeaking: boolean): void {
    if (!isSpeaking) this.captionPacer.speechEnded();
    this.parts.activity.recomputeVoiceState();
  }

  private appendCaption(text: string): void {
    this.captionedText += text;
    this.lastSaidText = this.captionedText;
    this.captionPacer.setFullText(spokenWordsOf(this.captionedText));
  }

  private setCaption(captionText: string): void {
    const { store } = this.parts;
    if (captionText !== store.getState().captionText) store.updateState({ captionText });
  }
}
