/*
 * Answers from the companion's state alone whether a feature counts as on or available.
 */
import type { CompanionState } from '@common/companion/companionState';

/**
 * Already true while whisper is still starting up.
 */
export function isWhisperOn({ whisper }: CompanionState): boolean {
  return whisper.phase === 'on' || whisper.phase === 'starting';
}

export function areMeetingsAvailable({ account, cloud }: CompanionState): boolean {
  return account.isSignedIn && cloud.meetingsConfig.isEnabled;
}
