import { secondMs } from '@common/durations';
import { endOf } from '@common/voice/sentences';
import { spokenLengthOf, syllableCharacter } from '@common/voice/spokenLength';
import { Timer } from '@main/shell/timing';

const captionCharactersPerSecond = 14.5;
const tickMs = 50;
const cueLeadCharacters = 6;
const maximumCaptionLength = 170;

const unspacedEnding = `${syllableCharacter}|[。！？，、；：」』）]`;
/** Chinese and Japanese leave no spaces, so there a caption may end after any character. */
const wordEndPattern = new RegExp(` |${unspacedEnding}`, 'gu');
const unspacedEndingPattern = new RegExp(`(?:${unspacedEnding})$`, 'u');

/** What is known of the sentence that is playing. */
export interface SentenceTiming {
  durationMs: number | null;
  startedAt: number;
}

interface Cue {
  /** A little before its words. */
  dueAtLength: number;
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
    /** While it holds, no cue fires, not even one at the very first word. */
    private readonly isVoiceHeld: () => boolean = () => false,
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
    this.spoken = { durationMs, startedAt: Date.now() };
    this.unlockedLength = length === null ? Number.POSITIVE_INFINITY : this.endOfNextSentence(length);
    const start = Math.ceil(this.revealedLength);
    const firstWordEnd = wordEndsIn(this.fullText).find((end) => end > start + 1) ?? 0;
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
    this.fireDueCues();
  }

  scheduleCue(atLength: number, fire: Cue['fire'], drop?: Cue['drop']): void {
    this.cues.push({ dueAtLength: lengthBefore(this.fullText, atLength, cueLeadCharacters), fire, drop });
    this.fireDueCues();
  }

  fireDueCues(): void {
    if (this.isVoiceHeld()) return;
    const isDue = (cue: Cue) => this.hasEnded || this.revealedLength >= cue.dueAtLength;
    const due = this.cues.filter(isDue);
    this.cues = this.cues.filter((cue) => !isDue(cue));
    for (const cue of due) cue.fire(this.hasEnded ? { durationMs: null, startedAt: Date.now() } : this.spoken);
  }

  /** With the space that joins it to the next, in a language that has one. */
  private endOfNextSentence(length: number): number {
    const start = this.unlockedLength + (this.fullText[this.unlockedLength] === ' ' ? 1 : 0);
    const end = start + length;
    return unspacedEndingPattern.test(this.fullText.slice(start, end)) ? end : end + ' '.length;
  }

  private ensureTicking(): void {
    if (this.timer.isRunning || this.hasEnded) return;
    this.lastTickAt = Date.now();
    this.timer.repeat(tickMs, () => this.tick());
  }

  private tick(): void {
    const now = Date.now();
    const elapsedSeconds = (now - this.lastTickAt) / secondMs;
    this.lastTickAt = now;
    this.reveal(lengthAfter(this.fullText, this.revealedLength, elapsedSeconds * captionCharactersPerSecond));
  }

  private reveal(length: number): void {
    this.revealedLength = Math.max(this.revealedLength, Math.min(length, this.fullText.length, this.unlockedLength));
    this.emit();
    this.fireDueCues();
  }

  private emit(): void {
    const caption = wholeWordsOf(this.fullText, Math.floor(this.revealedLength));
    if (caption === this.lastEmitted) return;
    this.lastEmitted = caption;
    this.onCaption(caption);
  }
}

function spokenLengthAt(text: string, index: number): number {
  return spokenLengthOf(text[index] ?? ' ');
}

/** How far into the text the voice is once it has gone on from `length` for the time of so many English characters. */
function lengthAfter(text: string, length: number, spokenLength: number): number {
  let reached = length;
  for (let left = spokenLength; reached < text.length; reached = Math.floor(reached) + 1) {
    const weight = spokenLengthAt(text, Math.floor(reached));
    const restOfCharacter = (1 - (reached % 1)) * weight;
    if (left < restOfCharacter) return reached + left / weight;
    left -= restOfCharacter;
  }
  return reached;
}

function lengthBefore(text: string, length: number, spokenLength: number): number {
  let reached = length;
  for (let left = spokenLength; left > 0; left -= spokenLengthAt(text, reached)) reached--;
  return reached;
}

function wordEndsIn(text: string): number[] {
  return Array.from(text.matchAll(wordEndPattern), endOf);
}

function wholeWordsOf(text: string, length: number): string {
  if (length >= text.length) return text;
  return text.slice(0, wordEndsIn(text.slice(0, length)).at(-1) ?? 0).trimEnd();
}

/** The end of a long caption, from a whole word on. */
export function trimCaption(captionText: string): string {
  if (captionText.length <= maximumCaptionLength) return captionText;
  const ending = captionText.slice(-maximumCaptionLength);
  return `…${ending.slice(wordEndsIn(ending)[0])}`;
}
