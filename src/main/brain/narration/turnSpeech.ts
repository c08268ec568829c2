import { spokenWordsOf } from '@common/voice/voiceMarkup';
import type { NicknameLimiter } from './nicknameLimiter';

export type SpeechSink = {
  onTextDelta(text: string): void;
  /** No more text is on its way for now, so the voice must not wait for any. */
  onLineEnd?(): void;
};

/** The one path by which a turn's words reach its listener. Nothing passes once the turn is aborted. */
export class TurnSpeech {
  /** All that has been released this turn. */
  spokenText = '';
  lastSpokenAt = Date.now();
  private brainText = '';
  /** Judged on what went in: the nickname filter may still be holding the last word. */
  private endsInWord = false;

  constructor(
    private readonly sink: SpeechSink,
    private readonly signal: AbortSignal,
    private readonly nicknameLimiter: NicknameLimiter | null,
  ) {}

  /** Whether the brain has. Pavu's own lines answer nothing. */
  get hasSpoken(): boolean {
    return spokenWordsOf(this.brainText) !== '';
  }

  /** What will be heard of it, without the voice's markup. */
  get spokenWords(): string {
    return spokenWordsOf(this.spokenText);
  }

  emitText(text: string): void {
    this.brainText += text;
    this.filter(text);
  }

  flushSpeech(): void {
    this.release(this.nicknameLimiter?.flush() ?? '');
  }

  /** Keeps what comes next from running into the last word. */
  separate(): void {
    if (this.endsInWord) this.filter(' ');
  }

  /** Speaks a whole line of the brain's, and answers its spoken offset: the length of the words heard before it. */
  speakStep(line: string): number {
    this.brainText += line;
    return this.interject(line);
  }

  /** The same for a line of Pavu's own. */
  interject(line: string): number {
    this.endLine();
    const offset = this.spokenWords.length;
    this.filter(`${line.trim()} `);
    this.endLine();
    return offset;
  }

  /** Has all that was said so far voiced now, ahead of the tool or the beat that it announces. */
  endLine(): void {
    this.separate();
    this.flushSpeech();
    if (!this.signal.aborted) this.sink.onLineEnd?.();
  }

  private filter(text: string): void {
    if (text === '' || this.signal.aborted) return;
    this.endsInWord = /\S$/.test(text);
    this.release(this.nicknameLimiter?.push(text) ?? text);
  }

  private release(text: string): void {
    if (text === '' || this.signal.aborted) return;
    this.spokenText += text;
    if (text.trim()) this.lastSpokenAt = Date.now();
    this.sink.onTextDelta(text);
  }
}
