/*
 * Holds what a spark's run can end with, as pairs of a status and the text that explains it.
 * Outcomes with a fixed text are constants, while those that depend on a time limit or an error
 * are built by functions. A stop travels as an AgentStoppedError, whose reason is a key of
 * endingOnStop.
 */
import { errorMessage } from '@common/errors';
import { BrainError } from '@main/brain/brainErrors';
import { analytics } from '@main/shell/analytics/analytics';
import type { AgentEnding } from './backgroundAgentHost';

export const maximumIterationsPerRun = 80;
export const stoppedByUserDetail = 'Stopped by you.';

export type AgentStopReason = 'user' | 'stop-all' | 'shutdown' | 'deleted';

/**
 * The message is the same for every stop, so code that catches this has to go by the reason.
 */
export class AgentStoppedError extends Error {
  override readonly name = 'AgentStoppedError';

  constructor(readonly reason: AgentStopReason) {
    super('Spark stopped');
  }
}

/** At a shutdown the stored status stays for the next start to judge, and a deleted spark has none left to set. */
export const endingOnStop: Record<AgentStopReason, AgentEnding | null> = {
  user: { status: 'stopped', detail: stoppedByUserDetail },
  'stop-all': { status: 'stopped', detail: 'Stopped with all sparks.' },
  shutdown: null,
  deleted: null,
};

/**
 * The text takes its number from the constant, so it now reads "the limit of 80 steps" and follows
 * any change.
 */
export const endingOnStepLimit: AgentEnding = {
  status: 'stopped',
  detail: `Reached the limit of ${maximumIterationsPerRun} steps. Resume to keep going.`,
};

export const endingWithoutBrain: AgentEnding = {
  status: 'failed',
  detail: 'No brain to think with. Sign in, or add an API key in settings.',
};

export const endingOnRefusal: AgentEnding = {
  status: 'failed',
  detail: 'The brain declined to do this. Write to the spark to put it another way.',
};

export const endingOnBrokenOff: AgentEnding = {
  status: 'failed',
  detail: 'The brain broke off before it had finished. Resume to try again.',
};

export function endingOnTimeLimit(maxRuntimeMinutes: number): AgentEnding {
  return { status: 'stopped', detail: `Reached the ${maxRuntimeMinutes} minute limit. Resume to give it more time.` };
}

/** Also logs the failure and reports it. */
export function endingOnFailure(agentId: string, error: unknown): { status: 'failed'; detail: string } {
  // Only a BrainError names a problem; any other error is reported as 'unexpected'.
  const brainError = error instanceof BrainError ? error : null;
  console.warn(`⚠️ Spark ${agentId} failed${brainError ? ` (${brainError.problem})` : ''}:`, errorMessage(error));
  analytics.captureError(error, { source: 'spark', problem: brainError?.problem ?? 'unexpected' });
  // A BrainError shows its own notice, or the general sentence when that is null or undefined.
  // Other errors show their message.
  const detail = brainError
    ? (brainError.panelNotice ?? 'The brain could not be reached. Resume to try again.')
    : `Something went wrong: ${errorMessage(error)}`;
  return { status: 'failed', detail };
}
