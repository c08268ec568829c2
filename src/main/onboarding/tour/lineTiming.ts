import { secondMs } from '@common/durations';
import { stripVoiceCues } from '@common/voice/voiceMarkup';
import type { SpeechProviderId } from '@common/voice/voices';
import type { TourCue, TourLine } from './tourLine';

const defaultChainBeatMs = 450;
const shortestChainedQuietMs = 120;
const defaultQuietMs = 1000;
const chainingToleranceMs = 150;
const localVoiceLatencyMs = 300;
const cloudVoiceLatencyMs = 800;
const cueCharactersPerSecond = 13;

export interface Silence {
  lastActivityAt: number;
  /** 0 before the first line. */
  lastTourLineEndedAt: number;
}

/** When the line may be handed to the voice. One that must be synthesized goes early by the time that takes. */
export function lineDueAt(line: TourLine, source: 'clip' | SpeechProviderId, silence: Silence): number {
  const { lastActivityAt, lastTourLineEndedAt } = silence;
  const isChained = lastTourLineEndedAt > 0 && lastTourLineEndedAt >= lastActivityAt - chainingToleranceMs;
  if (!isChained) return lastActivityAt + (line.minQuietMs ?? defaultQuietMs);
  const liveLatencyMs = source === 'kokoro' ? localVoiceLatencyMs : cloudVoiceLatencyMs;
  const beatMs = (line.chainBeatMs ?? defaultChainBeatMs) - (source === 'clip' ? 0 : liveLatencyMs);
  return lastTourLineEndedAt + Math.max(shortestChainedQuietMs, beatMs);
}

/** From the start of the line's audio to the cue's phrase, at an ordinary pace of speech. */
export function cueDelayMs({ at }: TourCue, spokenText: string): number {
  const offset = at ? plainLowerCase(spokenText).indexOf(at.toLowerCase()) : 0;
  return Math.round((Math.max(0, offset) / cueCharactersPerSecond) * secondMs);
}

/** Two lines in a row that open with the same word sound like a recording. */
export function chooseWording({ text, alternatives = [] }: TourLine, lastSaid: string): string {
  return [text, ...alternatives].find((wording) => openingWord(wording) !== openingWord(lastSaid)) ?? text;
}

function openingWord(text: string): string | undefined {
  return /[a-z']+/.exec(plainLowerCase(text).replaceAll('’', "'"))?.[0];
}

function plainLowerCase(text: string): string {
  return stripVoiceCues(text).toLowerCase();
}
