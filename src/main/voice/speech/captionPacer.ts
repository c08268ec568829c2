import { secondMs } from '@common/durations';
import { Timer } from '@main/shell/timing';

const captionCharactersPerSecond = 14.5;
const tickMs = 50;
const cueLeadCharacters = 6;
const maximumCaptionLength = 170;

/** What is known of the sentence that is playing. */
export interface SentenceTiming {
  durationMs: number | null;
  startedAt: number;
}

interface Cue {
  atLength: number;
  fire: (timing: SentenceTiming) => void;
  drop?: () => void;
}

/** Reveals a reply at speaking pace, never ahead of the voice, and fires cues as the voice nears their words. */
export class CaptionPacer {
  private fullText = '';
  private cues: Cue[] = [];
  private spoken: SentenceTiming = { durationMs: null, startedAt: 0 };
  private unlockedLength = 0;
  private revealedLength = 0;
  private hasEnded = false;
  private readonly timer = new Timer();
  private lastTickAt = 0;
  private lastEmitted = '';

  constructor(
    private readonly onCaption: (captionText: string) => void,
    private readonly now: () => number = () => Date.now(),
  ) {}

  get visibleText(): string {
    return this.lastEmitted;
  }

  /** A new spoken text starts. Cues that were waiting are dropped unfired. */
  reset(): void {
    this.fullText = '';
    for (const cue of this.cues.splice(0)) cue.drop?.();
    this.spoken = { durationMs: null, startedAt: 0 };
    this.unlockedLength = 0;
    this.revealedLength = 0;
    this.hasEnded = false;
    this.lastEmitted = '';
    this.timer.stop();
  }

  setFullText(fullText: string): void {
    this.fullText = fullText;
    if (fullText.length > this.revealedLength) this.hasEnded = false;
    this.ensureTicking();
  }

  /** A sentence of `length` caption characters began to play; null stands for a live reply, which unlocks all. */
  utteranceStarted(length: number | null, durationMs: number | null = null): void {
    this.spoken = { durationMs, startedAt: this.now() };
    this.unlockedLength += length === null ? Number.POSITIVE_INFINITY : length + ' '.length;
    const firstWordEnd = this.fullText.indexOf(' ', Math.ceil(this.revealedLength) + 1) + 1;
    this.ensureTicking();
    this.reveal(firstWordEnd);
  }

  speechEnded(): void {
    if (this.fullText === '') return;
    this.hasEnded = true;
    this.revealedLength = this.fullText.length;
    // Whatever is said next starts where this text ends, even if some of its sentences were never heard.
    this.unlockedLength = Math.max(this.unlockedLength, this.revealedLength);
    this.timer.stop();
    this.emit();
    for (const cue of this.cues.splice(0)) cue.fire({ durationMs: null, startedAt: this.now() });
  }

  scheduleCue(atLength: number, fire: Cue['fire'], drop?: Cue['drop']): void {
    const cue = { atLength, fire, drop };
    if (this.hasEnded) fire({ durationMs: null, startedAt: this.now() });
    else if (this.hasReached(cue)) fire(this.spoken);
    else this.cues.push(cue);
  }

  private ensureTicking(): void {
    if (this.timer.isRunning || this.hasEnded) return;
    this.lastTickAt = this.now();
    this.timer.repeat(tickMs, () => this.tick());
  }

  private tick(): void {
    const now = this.now();
    const elapsedSeconds = (now - this.lastTickAt) / secondMs;
    this.lastTickAt = now;
    this.reveal(this.revealedLength + elapsedSeconds * captionCharactersPerSecond);
  }

  private reveal(length: number): void {
    this.revealedLength = Math.max(this.revealedLength, Math.min(length, this.fullText.length, this.unlockedLength));
    this.emit();
    const reached = this.cues.filter((cue) => this.hasReached(cue));
    this.cues = this.cues.filter((cue) => !this.hasReached(cue));
    for (const cue of reached) cue.fire(this.spoken);
  }

  private hasReached(cue: Cue): boolean {
    return this.revealedLength >= cue.atLength - cueLeadCharacters;
  }

  private emit(): void {
    const caption = wholeWordsOf(this.fullText, Math.floor(this.revealedLength));
    if (caption === this.lastEmitted) return;
    this.lastEmitted = caption;
    this.onCaption(caption);
  }
}

function wholeWordsOf(text: string, length: number): string {
  if (length >= text.length) return text;
  return text.slice(0, Math.max(0, text.slice(0, length).lastIndexOf(' ')));
}

/** The end of a long caption, from a whole word on. */
export function trimCaption(captionText: string): string {
  if (captionText.length <= maximumCaptionLength) return captionText;
  const ending = captionText.slice(-maximumCaptionLength);
  return `…${ending.slice(ending.indexOf(' ') + 1)}`;
}
