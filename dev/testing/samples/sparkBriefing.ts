/*
 * Extends a spark's summary to a full briefing, by default of a spark still working, with no
 * result, question or files yet.
 */
import type { AgentArtifact } from '@common/sparks/agentFiles';
import type { SparkBriefing } from '@main/sparks/manager/agentReader';
import { sparkSummary } from './sparkSummary';

export function sparkBriefing(id: string, fields: Partial<SparkBriefing> = {}): SparkBriefing {
  return {
    ...sparkSummary(id),
    task: '',
    finishedAt: null,
    workingMs: 0,
    question: null,
    summary: null,
    artifacts: [],
    workspacePath: '/Users/sam/spark',
    heardAt: null,
    ...fields,
  };
}

/**
 * Both paths name one file; a briefing given another `workspacePath` does not change this folder.
 */
export function sparkFile(relativePath: string, modifiedAt = 0): AgentArtifact {
  return { path: `/Users/sam/spark/${relativePath}`, relativePath, sizeBytes: 1, modifiedAt };
}
