/*
 * Sorts summaries into the three groups of the list and trims the finished one.
 */
import { type AgentSummary, liveAgentStatuses } from '@common/sparks/agentsState';
import { isAtWork } from '../statusLooks';

export const visibleFinishedCount = 4;

export function groupSummaries(summaries: readonly AgentSummary[]) {
  // Each filter makes a new array, so the sorting in place leaves the caller's list alone. The
  // three tests must keep covering each status exactly once, or a spark would vanish or show
  // twice.
  return {
    needsYou: summaries.filter(({ status }) => status === 'needs_you').sort(longestWaitingFirst),
    working: summaries.filter(({ status }) => isAtWork(status)).sort(newestFirst),
    finished: summaries.filter(({ status }) => !liveAgentStatuses.includes(status)).sort(unseenThenLatestFirst),
  };
}

/** The finished sparks that show before the user asks for the rest. */
export function foldFinished(finished: readonly AgentSummary[], selectedId: string | null): AgentSummary[] {
  // Goes by position, so it expects the order that `groupSummaries` gives.
  return finished.filter(
    ({ id, hasUnseenUpdate }, index) => index < visibleFinishedCount || hasUnseenUpdate || id === selectedId,
  );
}

function longestWaitingFirst(first: AgentSummary, second: AgentSummary): number {
  return first.updatedAt - second.updatedAt;
}

function newestFirst(first: AgentSummary, second: AgentSummary): number {
  return second.createdAt - first.createdAt;
}

function unseenThenLatestFirst(first: AgentSummary, second: AgentSummary): number {
  // Unseen minus seen gives 1 or -1 and decides; equal flags give 0, and `||` moves on to the
  // latest update.
  return Number(second.hasUnseenUpdate) - Number(first.hasUnseenUpdate) || second.updatedAt - first.updatedAt;
}
