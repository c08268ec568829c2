import type { DrawingItem, DrawingItemOf } from '@common/drawing/drawingItem';
import { translate } from '@common/geometry/point';
import type { DisplayRect } from '@common/geometry/spaces';
import { type KeptHandle, maximumKeptNames } from './protocol';

/** The items that stay on the overlay; the others only change these. */
export type DrawnItem = DrawingItemOf<'mark' | 'paper' | 'paperItem' | 'scene' | 'part' | 'animate' | 'followups'>;
type Stage = DrawingItemOf<'paper' | 'scene'>;

interface UserChange {
  /** The whole drag so far, in display points. */
  dx: number;
  dy: number;
  isTurned: boolean;
}

const untouched: UserChange = { dx: 0, dy: 0, isTurned: false };

/**
 * The record of what is on the overlay, in the order it was drawn.
 *
 * An item's `rect` is where it was planned. The overlay adds the user's drag to a card and all that stands on it, so
 * what goes on a card is measured from the card's `rect`, and what must keep clear of it from `boundsOf`.
 */
export class DrawingBoard {
  readonly kept = new Map<string, KeptHandle>();
  /** What reading an op caused by itself, such as a card giving way. It is sent ahead of the op's own item. */
  readonly replacements: DrawingItem[] = [];
  private readonly drawn = new Map<string, DrawnItem>();
  private readonly userChanges = new Map<string, UserChange>();
  private itemCounter = 0;

  get isEmpty(): boolean {
    return this.drawn.size === 0;
  }

  newItemId(): string {
    return `x${++this.itemCounter}`;
  }

  get(id: string): DrawnItem | undefined {
    return this.drawn.get(id);
  }

  all<Type extends DrawnItem['type']>(...types: Type[]): DrawingItemOf<Type>[] {
    const wanted = new Set<string>(types);
    return [...this.drawn.values()].filter((item): item is DrawnItem & DrawingItemOf<Type> => wanted.has(item.type));
  }

  /** All that the item stands on or acts on is drawn. */
  hasFootingFor(item: DrawnItem): boolean {
    return ownersOf(item).every((owner) => !owner || this.drawn.has(owner));
  }

  remember<Item extends DrawnItem>(item: Item): Item {
    this.drawn.set(item.id, item);
    return item;
  }

  /** Every later turn starts from these names, so the oldest give way rather than swamp it. */
  keep(name: string, handle: KeptHandle): void {
    if (!this.drawn.has(handle.id)) return;
    this.kept.set(name, handle);
    const [oldest] = this.kept.keys();
    if (oldest !== undefined && this.kept.size > maximumKeptNames) this.kept.delete(oldest);
  }

  /** Removes the item, and has the overlay erase it. */
  replace(id: string): void {
    this.removeWithChildren(id);
    this.replacements.push({ type: 'erase', id: this.newItemId(), target: id });
  }

  removeWithChildren(id: string): void {
    // A thing is always drawn after what it stands on, so one pass in order finds every descendant.
    const removed = new Set<string | undefined>([id]);
    this.removeWhere((item) => {
      if (ownersOf(item).some((owner) => owner && removed.has(owner))) removed.add(item.id);
      return removed.has(item.id);
    });
  }

  private removeWhere(isRemoved: (item: DrawnItem) => boolean): void {
    for (const item of this.drawn.values()) if (isRemoved(item)) this.drawn.delete(item.id);
    for (const [name, { id }] of this.kept) if (!this.drawn.has(id)) this.kept.delete(name);
  }

  /** Removes what other turns drew. */
  keepOnly(idPrefix: string): void {
    // A motion's own id tells nothing of its turn, so it stays or goes with its part.
    this.removeWhere((item) => !(item.type === 'animate' ? item.target : item.id).startsWith(idPrefix));
  }

  /** Takes over the other's things and names. The user's drags stay as they are. */
  restoreFrom(other: DrawingBoard): void {
    this.drawn.clear();
    this.kept.clear();
    for (const item of other.drawn.values()) this.remember(structuredClone(item));
    for (const [name, handle] of other.kept) this.keep(name, handle);
  }

  /** The counter goes on, so that no id is used twice while the app runs. */
  reset(): void {
    this.drawn.clear();
    this.kept.clear();
    this.userChanges.clear();
    this.replacements.length = 0;
  }

  userMoved(id: string, dx: number, dy: number, isTurned: boolean): void {
    const type = this.drawn.get(id)?.type;
    if (type !== 'paper' && type !== 'scene') return;
    this.userChanges.set(id, { dx, dy, isTurned: isTurned || this.userChanges.get(id)?.isTurned === true });
  }

  /** A scene on a card is turned by itself, but dragged with its card. */
  userChangeOf(stage: Stage): UserChange {
    const own = this.userChanges.get(stage.id) ?? untouched;
    if (stage.type === 'paper' || !stage.paperId) return own;
    return { ...(this.userChanges.get(stage.paperId) ?? untouched), isTurned: own.isTurned };
  }

  /** Where the user sees it now. */
  boundsOf(stage: Stage): DisplayRect {
    const { dx, dy } = this.userChangeOf(stage);
    return translate(stage.rect, dx, dy);
  }

  /** The bounds of the cards, and of the scenes that stand on none. */
  stageRects(): DisplayRect[] {
    return this.all('paper', 'scene')
      .filter((stage) => stage.type === 'paper' || !stage.paperId)
      .map((stage) => this.boundsOf(stage));
  }
}

/** The ids of what an item stands on or acts on. */
function ownersOf(item: DrawnItem): (string | undefined)[] {
  if (item.type === 'part') return [item.sceneId, item.part.parent];
  if (item.type === 'animate') return [item.target];
  return 'paperId' in item ? [item.paperId] : [];
}
