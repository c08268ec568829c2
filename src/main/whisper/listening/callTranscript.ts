import { secondMs } from '@common/durations';
import type { CallSource } from '@common/voice/audioProtocol';
import type { CallSegment } from '@common/whisper/callListening';

const maximumSegments = 600;
const mergeGapMs = 2500;
const echoWindowMs = 8 * secondMs;
const echoSimilarity = 0.6;
const minimumEchoWords = 3;

/** What was said on a call, oldest first. A line that grows is replaced, so those handed out never change. */
export class CallTranscript {
  private lines: CallSegment[] = [];

  get segments(): readonly CallSegment[] {
    return this.lines;
  }

  /** Gives the line that now ends the transcript. */
  add(piece: CallSegment): CallSegment {
    const last = this.lines.at(-1);
    const continuesLast = last?.speaker === piece.speaker && piece.at - last.at < mergeGapMs;
    const line = continuesLast ? { ...piece, text: `${last.text} ${piece.text}` } : piece;
    this.lines = [...(continuesLast ? this.lines.slice(0, -1) : this.lines), line].slice(-maximumSegments);
    return line;
  }

  /**
   * Through speakers the microphone hears the other side too. The system's own copy is the one that stays, whichever
   * comes first. Gives whether `piece` is the copy to drop.
   */
  dropEcho(piece: CallSegment): boolean {
    const twin = this.lines.findLast(
      ({ speaker, text, at }) =>
        speaker !== piece.speaker && piece.at - at <= echoWindowMs && similarity(text, piece.text) >= echoSimilarity,
    );
    if (twin?.speaker === 'you') this.lines = this.lines.filter((line) => line !== twin);
    return twin?.speaker === 'them';
  }
}

/** Breath and keyboard clatter come back from the recognizer as a letter or two, most of all from the microphone. */
export function isNoise(speaker: CallSource, text: string): boolean {
  const hasFourLetters = /(?:\p{L}\P{L}*){4}/u.test(text);
  return !/\p{L}{2}/u.test(text) || (speaker === 'you' && !hasFourLetters);
}

/** The share of the shorter text's words that the other holds too. */
function similarity(first: string, second: string): number {
  const firstWords = wordSet(first);
  const secondWords = wordSet(second);
  const smallerSize = Math.min(firstWords.size, secondWords.size);
  if (smallerSize < minimumEchoWords) return 0;
  return [...firstWords].filter((word) => secondWords.has(word)).length / smallerSize;
}

function wordSet(text: string): Set<string> {
  return new Set(text.toLowerCase().match(/[\p{L}\p{N}']{2,}/gu));
}
