/*
 * Gives a fresh cloud spark's summary; only its id and status vary, and both times are 0.
 */
import type { AgentStatus, AgentSummary } from '@common/sparks/agentsState';

export function sparkSummary(id: string, status: AgentStatus = 'working'): AgentSummary {
  return {
    id,
    status,
    role: 'Researcher',
    title: 'Find three quiet hotels',
    statusDetail: null,
    currentStep: null,
    createdAt: 0,
    updatedAt: 0,
    units: 0,
    isUnitEstimate: false,
    brainKind: 'cloud',
    hasUnseenUpdate: false,
  };
}
