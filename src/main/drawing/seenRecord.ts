import { isDeepStrictEqual } from 'node:util';
import type { DrawingItem, DrawingItemOf } from '@common/drawing/drawingItem';
import { DrawingBoard, type DrawnItem } from './drawingBoard';
import type { KeptHandle } from './protocol';

/** What one beat, or the user, did to the drawing. */
export interface DrawingStep {
  items: DrawingItem[];
  /** Without the cards and stages that the step only gave a new place. */
  ownIds: Set<string>;
  kept: Record<string, KeptHandle>;
  isSeen: boolean;
}

/**
 * The drawing as far as the user has seen it. The board runs ahead of the voice, so that each beat can build on the
 * last; when the voice is cut off, the board is set back to this.
 */
export class SeenRecord {
  private readonly seen = new DrawingBoard();
  /** In the order of planning, from the first that still waits for the voice. */
  private steps: DrawingStep[] = [];

  get isWaiting(): boolean {
    return this.steps.length > 0;
  }

  plan(items: DrawingItem[], kept: DrawingStep['kept'] = {}): DrawingStep {
    const isKnown = (id: string) => this.seen.get(id) || this.steps.some(({ ownIds }) => ownIds.has(id));
    const ownIds = new Set(items.flatMap((item) => ('rect' in item && isKnown(item.id) ? [] : item.id)));
    const step = { items, ownIds, kept, isSeen: false };
    this.steps.push(step);
    return step;
  }

  see(step: DrawingStep): void {
    step.isSeen = true;
    const firstWaiting = this.steps.findIndex(({ isSeen }) => !isSeen);
    for (const each of this.steps.splice(0, firstWaiting < 0 ? this.steps.length : firstWaiting)) this.apply(each);
  }

  /** Sets the board back. Gives what will never be revealed, and what had already moved aside for it. */
  dropWaiting(board: DrawingBoard): { droppedIds: string[]; movedBack: DrawingItem[] } {
    const steps = this.steps.splice(0);
    for (const step of steps) if (step.isSeen) this.apply(step);
    board.restoreFrom(this.seen);

    const lastPlanned = new Map(steps.flatMap(({ items }) => items.map((item) => [item.id, item])));
    const movedBack = this.seen
      .all('paper', 'scene', 'followups')
      .filter((item) => !isDeepStrictEqual(item, lastPlanned.get(item.id) ?? item));
    return { droppedIds: steps.flatMap(({ isSeen, ownIds }) => (isSeen ? [] : [...ownIds])), movedBack };
  }

  reset(): void {
    this.seen.reset();
    this.steps = [];
  }

  private apply({ items, ownIds, kept }: DrawingStep): void {
    const { seen } = this;
    for (const item of items) {
      if (item.type === 'erase') seen.removeWithChildren(item.target);
      else if (item.type === 'clear') seen.keepOnly(item.keepPrefix);
      else if (item.type === 'move' || item.type === 'recolor' || item.type === 'label') {
        const target = seen.get(item.target);
        if (target) seen.remember(changed(target, item));
      } else if (ownIds.has(item.id) ? seen.hasFootingFor(item) : seen.get(item.id)) seen.remember(item);
    }
    for (const [name, handle] of Object.entries(kept)) seen.keep(name, handle);
  }
}

function changed(target: DrawnItem, change: DrawingItemOf<'move' | 'recolor' | 'label'>): DrawnItem {
  if (target.type === 'part') {
    const part = { ...target.part };
    if (change.type === 'recolor') part.color = change.color;
    else if (change.type === 'label') part.label = change.text;
    else {
      if (change.to?.length === 3) part.position = change.to;
      part.rotation = change.rotation ?? part.rotation;
    }
    return { ...target, part };
  }
  if (target.type !== 'paperItem') return target;
  const item = { ...target.item };
  if (change.type === 'move' && change.to && 'x' in item) [item.x, item.y] = change.to;
  if (change.type === 'recolor' && item.kind !== 'crossOut' && item.kind !== 'divider') item.color = change.color;
  return { ...target, item };
}
