import type { AgentTimelineItem } from '@common/sparks/agentDetail';
import type { ItemOfKind, TrailItem } from '../trail/trailItems';

/** `how` is what the spark did on its way to that line. */
export type ThreadEntry = { id: string } & (
  | { kind: 'user'; item: ItemOfKind<'user'> }
  | { kind: 'notice'; item: ItemOfKind<'notice'> }
  | { kind: 'spark'; item: ItemOfKind<'assistant'>; how: TrailItem[] }
  | { kind: 'question'; item: ItemOfKind<'question'>; how: TrailItem[] }
  | { kind: 'summary'; item: ItemOfKind<'summary'>; how: TrailItem[] }
  | { kind: 'steps'; how: TrailItem[] }
);

/** Turns the timeline into a conversation, with each run of steps folded under the message that follows it. */
export function buildThread(timeline: readonly AgentTimelineItem[], hiddenIds: ReadonlySet<string>): ThreadEntry[] {
  const pending: TrailItem[] = [];
  const takePending = () => pending.splice(0);
  const closePending = () => {
    const how = takePending();
    return how.some(({ kind }) => kind === 'step') ? stepsEntry(how) : [];
  };

  const thread = timeline.flatMap((item): ThreadEntry | ThreadEntry[] => {
    const { id } = item;
    if (hiddenIds.has(id)) return item.kind === 'question' ? closePending() : [];
    switch (item.kind) {
      case 'assistant':
        return { id, kind: 'spark', item, how: takePending() };
      case 'question':
        return { id, kind: 'question', item, how: takePending() };
      case 'summary':
        return { id, kind: 'summary', item, how: takePending() };
      case 'user':
        return [...closePending(), { id, kind: 'user', item }];
      case 'notice':
        return [...closePending(), { id, kind: 'notice', item }];
      default:
        if (item.kind !== 'task') pending.push(item);
        return [];
    }
  });
  // At the very end, titles count even without a step: the newest says what the spark is about to do.
  return [...thread, ...stepsEntry(pending)];
}

function stepsEntry(how: TrailItem[]): ThreadEntry[] {
  return how[0] ? [{ id: `how_${how[0].id}`, kind: 'steps', how }] : [];
}

/** A notice is nobody's word. `hadSparkSpoken` tells who had the last one before these entries. */
export function hasSparkSpokenLast(entries: readonly ThreadEntry[], hadSparkSpoken: boolean): boolean {
  const last = entries.findLast(({ kind }) => kind !== 'notice');
  if (!last) return hadSparkSpoken;
  return last.kind !== 'user' && !(last.kind === 'question' && last.item.answer !== null);
}
