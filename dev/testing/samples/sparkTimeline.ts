/*
 * Turns bare contents into timeline items and supplies two kinds of content for them.
 */
import type { AgentStepKind, AgentTimelineContent } from '@common/sparks/agentDetail';

/** Each item's id is its position. */
export function sparkTimeline<Contents extends AgentTimelineContent[]>(...contents: Contents) {
  // Position gives both id and time: the third item gets `'2'` and 2, so times rise in list order.
  return contents.map((content: Contents[number], position) => ({
    ...content,
    id: String(position),
    createdAt: position,
  }));
}

export function progress(title: string) {
  return { kind: 'progress', title } as const;
}

export function step(stepKind: AgentStepKind = 'file', state: 'running' | 'ok' | 'error' = 'ok') {
  return { kind: 'step', stepKind, state, title: stepKind, detail: null, exitCode: null } as const;
}
