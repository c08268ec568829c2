import { spokenWordsOf } from '@main/voice/text/voiceMarkup';
import type { NicknameLimiter } from './nicknameLimiter';

const sentenceEnd = /[.!?…]["')\]]?$/;

/** The one path by which a turn's words reach its listener. Nothing passes once the turn is aborted. */
export class TurnSpeech {
  /** All that has been released this turn. */
  spokenText = '';
  lastSpokenAt = Date.now();
  /** Judged on what went in: the nickname filter may still be holding the last word. */
  private endsInWord = false;

  constructor(
    private readonly sink: (text: string) => void,
    private readonly signal: AbortSignal,
    private readonly nicknameLimiter: NicknameLimiter | null,
  ) {}

  get hasSpoken(): boolean {
    return this.spokenText.trim() !== '';
  }

  /** What will be heard of it, without the voice's markup. */
  get spokenWords(): string {
    return spokenWordsOf(this.spokenText);
  }

  emitText(text: string): void {
    if (text === '' || this.signal.aborted) return;
    this.endsInWord = /\S$/.test(text);
    this.release(this.nicknameLimiter?.push(text) ?? text);
  }

  flushSpeech(): void {
    this.release(this.nicknameLimiter?.flush() ?? '');
  }

  /** Keeps what comes next from running into the last word. */
  separate(): void {
    if (this.endsInWord) this.emitText(' ');
  }

  /** Speaks a whole line, and answers its spoken offset: the length of the words heard before it. */
  speakStep(line: string): number {
    this.separate();
    const offset = this.spokenWords.length;
    this.emitText(`${line.trim()} `);
    return offset;
  }

  /** For a line of Pavu's own, after which no more text is on its way to push it through the filter. */
  interject(line: string): void {
    this.speakStep(line);
    this.flushSpeech();
  }

  /** The voice takes a sentence as finished only when white space follows it; tools may keep that waiting. */
  closeSentence(): void {
    if (!sentenceEnd.test(this.spokenText)) return;
    this.emitText(' ');
    this.flushSpeech();
  }

  private release(text: string): void {
    if (text === '' || this.signal.aborted) return;
    this.spokenText += text;
    if (text.trim()) this.lastSpokenAt = Date.now();
    this.sink(text);
  }
}
