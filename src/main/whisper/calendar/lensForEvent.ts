/*
 * Chooses a lens from words found anywhere in a call's title, in any case, and gives undefined
 * when none fits.
 */
import type { WhisperLens } from '@common/whisper/whisperSettings';
import type { CalendarCallEvent } from '@common/whisper/whisperState';

/** The first that fits wins. */
const lensByTitle: [RegExp, WhisperLens][] = [
  [/interview/i, 'interview'],
  [/stand-?up|daily|scrum/i, 'standup'],
  [/demo|discovery|sales|pitch|prospect/i, 'sales'],
  [/client|customer|review|check-?in/i, 'client'],
];

/**
 * "Client demo" gives 'sales', because that row comes before 'client'.
 */
export function lensForEvent({ title }: CalendarCallEvent): WhisperLens | undefined {
  return lensByTitle.find(([pattern]) => pattern.test(title))?.[1];
}
