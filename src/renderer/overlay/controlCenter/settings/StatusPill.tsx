/*
 * Shows the companion's state as a coloured dot beside a word. The word and the colour are worked
 * out by separate functions that test in the same order: an obstacle first, then a hidden overlay,
 * then the voice state. Keep the two orders alike, or the dot and the word will disagree.
 */
import type { CompanionState } from '@common/companion/companionState';
import type { VoiceState } from '@common/companion/voiceState';
import clsx from 'clsx';
import type { SectionProps } from '../viewProps';

const voiceStateLabels: Record<VoiceState, string> = {
  idle: 'Resting',
  listening: 'Listening',
  processing: 'Thinking',
  responding: 'Speaking',
  acting: 'Acting',
  watching: 'Watching',
};

export function StatusPill({ companionState }: SectionProps) {
  return (
    <span className="flex h-7 items-center gap-2 rounded-full border border-pavu-border bg-white/4 px-3 font-medium text-[12px] text-pavu-text-secondary">
      <span
        className={clsx(
          'size-1.5 rounded-full bg-current shadow-[0_0_8px_currentColor]',
          statusDotClassName(companionState),
        )}
      />
      {statusLabel(companionState)}
    </span>
  );
}

/** What keeps Pavu from working, if anything does. */
function obstacleLabel(state: CompanionState): string | null {
  // The first match wins: with a permission missing and nobody signed in, the pill says 'Setup',
  // not 'Signed out'.
  if (!state.hasCompletedOnboarding || !state.allPermissionsGranted) return 'Setup';
  if (!state.account.isSignedIn) return 'Signed out';
  return state.brain.activeBrainId ? null : 'No brain';
}

function statusLabel(state: CompanionState): string {
  return obstacleLabel(state) ?? (state.isOverlayVisible ? voiceStateLabels[state.voiceState] : 'Hidden');
}

/**
 * Returns text colours because the dot's fill and glow both take currentColor, so one class sets
 * the two together. Of the voice states, 'idle' is steady, 'acting' pulses amber and the other
 * four pulse cyan.
 */
function statusDotClassName(state: CompanionState): string {
  if (obstacleLabel(state)) return 'text-pavu-warning';
  if (!state.isOverlayVisible) return 'text-pavu-text-tertiary';
  if (state.voiceState === 'idle') return 'text-pavu-success';
  return clsx('motion-safe:animate-pulse', state.voiceState === 'acting' ? 'text-pavu-amber' : 'text-pavu-cyan');
}
