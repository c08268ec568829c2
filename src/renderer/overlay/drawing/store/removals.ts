import type { DrawingItem, DrawingItemOf } from '@common/drawing/drawingItem';

export type Removal = DrawingItemOf<'erase' | 'clear'>;

/** The ids of the planned items that an erase or a clear takes away. */
export function idsRemovedBy(removal: Removal, planned: readonly DrawingItem[]): string[] {
  return removal.type === 'erase' ? erasedIds(removal.target, planned) : clearedIds(removal, planned);
}

function erasedIds(target: string, planned: readonly DrawingItem[]): string[] {
  const standingOn = new Map<string, string[]>();
  for (const item of planned) {
    for (const base of basesOf(item)) standingOn.set(base, [...(standingOn.get(base) ?? []), item.id]);
  }
  // A set's iteration visits what is added along the way, so this reaches parts of parts too.
  const taken = new Set(planned.some(({ id }) => id === target) ? [target] : []);
  for (const id of taken) for (const above of standingOn.get(id) ?? []) taken.add(above);
  return [...taken];
}

function basesOf(item: DrawingItem): string[] {
  if (item.type === 'part') return item.part.parent ? [item.sceneId, item.part.parent] : [item.sceneId];
  return 'paperId' in item && item.paperId ? [item.paperId] : [];
}

function clearedIds({ id, keepPrefix }: DrawingItemOf<'clear'>, planned: readonly DrawingItem[]): string[] {
  const place = planned.findIndex((item) => item.id === id);
  const isKept = (item: DrawingItem) =>
    item.id.startsWith(keepPrefix) ||
    (item.type === 'paperItem' && item.paperId.startsWith(keepPrefix)) ||
    (item.type === 'part' && item.sceneId.startsWith(keepPrefix));
  return planned.filter((item, index) => index < place && !isKept(item)).map((item) => item.id);
}
