import type { CompanionState } from '@common/companion/companionState';
import type { VoiceState } from '@common/companion/voiceState';
import clsx from 'clsx';
import type { SectionProps } from '../viewProps';

const dots = {
  warning: 'text-pavu-warning',
  hidden: 'text-pavu-text-tertiary',
  resting: 'text-pavu-success',
  busy: 'text-pavu-cyan motion-safe:animate-pulse',
  acting: 'text-pavu-amber motion-safe:animate-pulse',
};

interface Status {
  label: string;
  dot: keyof typeof dots;
}

const voiceStatuses: Record<VoiceState, Status> = {
  idle: { label: 'Resting', dot: 'resting' },
  listening: { label: 'Listening', dot: 'busy' },
  processing: { label: 'Thinking', dot: 'busy' },
  responding: { label: 'Speaking', dot: 'busy' },
  acting: { label: 'Acting', dot: 'acting' },
  watching: { label: 'Watching', dot: 'busy' },
};

function statusOf(state: CompanionState): Status {
  if (!state.hasCompletedOnboarding || !state.allPermissionsGranted) return { label: 'Setup', dot: 'warning' };
  if (!state.account.isSignedIn) return { label: 'Signed out', dot: 'warning' };
  if (!state.brain.activeBrainId) return { label: 'No brain', dot: 'warning' };
  if (!state.isOverlayVisible) return { label: 'Hidden', dot: 'hidden' };
  return voiceStatuses[state.voiceState];
}

export function StatusPill({ companionState }: SectionProps) {
  const { label, dot } = statusOf(companionState);
  return (
    <span className="flex h-7 items-center gap-2 rounded-full border border-pavu-border bg-white/4 px-3 font-medium text-[12px] text-pavu-text-secondary">
      <span className={clsx('size-1.5 rounded-full bg-current shadow-[0_0_8px_currentColor]', dots[dot])} />
      {label}
    </span>
  );
}
