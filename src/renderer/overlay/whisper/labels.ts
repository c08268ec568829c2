/*
 * Holds the wording Whisper's surfaces share, such as names for formats and nudges, key caps and
 * status titles, along with small readings of the Whisper state that go with them.
 */
import { countOf } from '@common/text';
import type { WhisperNudge } from '@common/whisper/whisperSession';
import {
  type WhisperFormat,
  type WhisperLens,
  whisperFormats,
  whisperLenses,
  whisperLensLabels,
} from '@common/whisper/whisperSettings';
import type { WhisperState } from '@common/whisper/whisperState';
import type { Choices } from '@renderer/shared/controls/Segmented';

const whisperFormatLabels: Record<WhisperFormat, string> = {
  line: 'Line',
  bullets: 'Bullets',
  script: 'Script',
};

export const whisperNudgeLabels: Record<WhisperNudge, string> = {
  answer: 'Answer that',
  missed: 'Missed that',
  follow_up: 'Follow-up to ask',
  push_back: 'Push back',
  shorter: 'Shorter',
  example: 'Real example',
  numbers: 'My numbers',
  code: 'Show code',
  screen: 'About my screen',
};

export const whisperHotkeys = { toggle: 'W', answer: '↩', missed: '↑', screen: 'S', notes: 'N' };

/**
 * The modifiers come first: chordKeys('W') gives ⌃, ⌥, W.
 */
export function chordKeys(key: string): string[] {
  return ['⌃', '⌥', key];
}

export const lensChoices: Choices<WhisperLens> = { values: whisperLenses, labels: whisperLensLabels };
export const formatChoices: Choices<WhisperFormat> = { values: whisperFormats, labels: whisperFormatLabels };

/**
 * Starting and ending are tested before the pause, so a session paused while it ends reads
 * "Ending…".
 */
export function statusTitle({ phase, isPaused }: WhisperState): string {
  if (phase === 'starting') return 'Starting…';
  if (phase === 'ending') return 'Ending…';
  return isPaused ? 'Paused' : 'Whispering';
}

/**
 * Stricter than statusTitle, which falls back to "Whispering" for any other unpaused phase; this
 * needs the phase to be "on".
 */
export function isWhispering({ phase, isPaused }: WhisperState): boolean {
  return phase === 'on' && !isPaused;
}

/**
 * True while listening runs without the system's audio being captured.
 */
export function isHearingOneSide({ listening }: WhisperState): boolean {
  return listening.phase === 'listening' && !listening.isSystemAudioCaptured;
}

/** "Interview · 3 whispers". */
export function lensAndCount(lens: WhisperLens, whisperCount: number): string {
  return `${whisperLensLabels[lens]} · ${countOf(whisperCount, 'whisper')}`;
}
