import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { PaperItem } from '@common/drawing/paperItem';
import { secondMs } from '@common/durations';
import { easeInOutQuad } from '@common/easing';
import { clamp01 } from '@common/numbers';
import type { Reveals } from '../timeline';
import type { CardItem } from './layout/paperGeometry';

export type CardEffect = DrawingItemOf<'move' | 'recolor'>;

/** When the last move that has been revealed is over. */
export function glideEndMs(effects: readonly CardEffect[], reveals: Reveals): number {
  return effects.reduce((latest, effect) => {
    const reveal = reveals.get(effect.id);
    return effect.type === 'move' && reveal ? Math.max(latest, reveal.startMs + effect.secs * secondMs) : latest;
  }, -Infinity);
}

/** The items where their moves have taken them by now. A second move starts from where the first has its item. */
export function placeItems(
  items: readonly CardItem[],
  effects: readonly CardEffect[],
  reveals: Reveals,
  nowMs: number,
): CardItem[] {
  const placed = new Map(items.map((entry) => [entry.id, entry]));
  for (const effect of effects) {
    const entry = placed.get(effect.target);
    const elapsedMs = nowMs - (reveals.get(effect.id)?.startMs ?? Infinity);
    if (effect.type !== 'move' || !effect.to || !entry || !(elapsedMs >= 0)) continue;
    const share = effect.secs > 0 ? easeInOutQuad(clamp01(elapsedMs / (effect.secs * secondMs))) : 1;
    placed.set(entry.id, { ...entry, item: movedToward(entry.item, effect.to, share) });
  }
  return [...placed.values()];
}

function movedToward(item: PaperItem, [toX, toY]: [number, number, ...number[]], share: number): PaperItem {
  if (!('x' in item)) return item;
  const [dx, dy] = [(toX - item.x) * share, (toY - item.y) * share];
  const moved = { ...item, x: item.x + dx, y: item.y + dy };
  if (moved.kind === 'shape') moved.points = moved.points?.map(([x, y]) => [x + dx, y + dy]);
  return moved;
}

/** The colours that have replaced the items' own by now, by item id. */
export function recolorsAt(effects: readonly CardEffect[], reveals: Reveals, nowMs: number): Map<string, string> {
  const colors = new Map<string, string>();
  for (const effect of effects) {
    const startMs = reveals.get(effect.id)?.startMs ?? Infinity;
    if (effect.type === 'recolor' && startMs <= nowMs) colors.set(effect.target, effect.color);
  }
  return colors;
}
