/*
 * Turns an agent's timeline into what the trail shows: a one-line summary of its steps, the rows
 * to list, and the latest progress title. The functions are pure and rely on the items' order,
 * since a title belongs to the step right after it.
 */
import type { AgentStepKind, AgentTimelineItem } from '@common/sparks/agentDetail';
import { countOf } from '@common/text';

export type ItemOfKind<Kind> = Extract<AgentTimelineItem, { kind: Kind }>;
export type StepItem = ItemOfKind<'step'>;
export type TrailItem = ItemOfKind<'step' | 'progress'>;

const stepCounts: { kinds: AgentStepKind[]; singular: string; plural?: string }[] = [
  { kinds: ['web_search'], singular: 'search', plural: 'searches' },
  { kinds: ['web_fetch'], singular: 'page read', plural: 'pages read' },
  { kinds: ['file', 'memory', 'other'], singular: 'file' },
  { kinds: ['command'], singular: 'command' },
  { kinds: ['integration'], singular: 'app step' },
];

/** "3 searches · 2 pages read · 1 failed". */
export function describeSteps(steps: readonly StepItem[]): string {
  // Parts follow the order of stepCounts, not of the timeline, and a group with no steps yields an
  // empty array, which flatMap drops.
  const parts = stepCounts.flatMap(({ kinds, singular, plural }) => {
    const count = steps.filter(({ stepKind }) => kinds.includes(stepKind)).length;
    return count > 0 ? countOf(count, singular, plural) : [];
  });
  const failedCount = steps.filter(({ state }) => state === 'error').length;
  return (failedCount > 0 ? [...parts, `${failedCount} failed`] : parts).join(' · ');
}

/** Every step, and each title that heads one. */
export function trailRows(items: readonly TrailItem[], isLeadingTitleShown: boolean): TrailItem[] {
  // For the last item the lookup gives undefined, so a closing title is left out.
  const rows = items.filter((item, index) => item.kind === 'step' || items[index + 1]?.kind === 'step');
  return !isLeadingTitleShown && rows[0]?.kind === 'progress' ? rows.slice(1) : rows;
}

/**
 * Also finds a title that trailRows leaves out because no step has followed it yet.
 */
export function newestProgressTitle(items: readonly TrailItem[]): string | undefined {
  return items.findLast(({ kind }) => kind === 'progress')?.title;
}
