/*
 * Maps each spark status to its words and to a tone, and each tone to its chip colours, so the
 * sparks views agree on them.
 */
import type { AgentStatus } from '@common/sparks/agentsState';
import type { SparkTone } from '@common/sparks/sparkIdentity';

export const agentStatusLabels: Record<AgentStatus, string> = {
  queued: 'Starting',
  working: 'Working',
  needs_you: 'Needs you',
  done: 'Done',
  failed: 'Failed',
  stopped: 'Stopped',
};

/**
 * Six statuses share four tones. The `Record` type makes the compiler ask for an entry when a
 * status is added.
 */
export const statusTones: Record<AgentStatus, SparkTone> = {
  queued: 'working',
  working: 'working',
  needs_you: 'needs',
  done: 'done',
  failed: 'muted',
  stopped: 'muted',
};

export const statusChipClassNames: Record<SparkTone, string> = {
  working: 'bg-pavu-violet/15 text-pavu-lilac',
  needs: 'bg-pavu-warning/15 text-pavu-warning',
  done: 'bg-pavu-success/12 text-pavu-success',
  muted: 'bg-white/7 text-pavu-text-secondary',
};

/**
 * Goes by tone, so a queued spark counts as at work too.
 */
export function isAtWork(status: AgentStatus): boolean {
  return statusTones[status] === 'working';
}

/** Of whatever in the column stands for what the pane shows. */
export const currentCardClassName =
  'border-pavu-periwinkle/40 bg-linear-to-r from-pavu-violet/22 to-pavu-cyan/8 bg-origin-border';
