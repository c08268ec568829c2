/*
 * Keeps the writable area of one card and sends items to it, moving new words away from words
 * already there. `add` settles the height first, then emits the op, and remembers the box once the
 * queue has accepted it. The order in which items are added therefore matters: later words give
 * way to earlier ones.
 */
import type { PaperItem } from '@common/drawing/paperItem';
import type { Size } from '@common/geometry/rect';
import type { Box } from '../../protocol';
import type { OpQueue } from '../opQueue';
import { type RectRecord, rectRecord } from '../rectRecord';

export interface PaperFacts {
  id: string;
  w: number;
  h: number;
  subtitle: boolean;
}

/** `x` and `y` are the item's centre, and its size is a guess: only the overlay can measure handwriting. */
export interface PaperItemHandle extends RectRecord {
  id: string;
  kind: 'paperItem';
  paper: string;
  type: PaperItem['kind'];
}

const areaMargins = { side: 50, top: 106, topWithSubtitle: 130, bottom: 34 };
const maximumNudges = 4;
const touchingDistance = 2;
const nudgeGap = 10;
const roundingError = 1e-6;

/** One card as a program sees it: its writable area, and where the words on it already stand. */
export class PaperSheet {
  readonly id: string;
  readonly area: Readonly<RectRecord>;
  private readonly wordsOnCard: Box[] = [];

  constructor(
    { id, w, h, subtitle }: PaperFacts,
    readonly queue: OpQueue,
  ) {
    const { side, bottom } = areaMargins;
    const top = subtitle ? areaMargins.topWithSubtitle : areaMargins.top;
    this.id = id;
    this.area = Object.freeze(rectRecord(side, top, w - 2 * side, h - top - bottom));
  }

  add(item: PaperItem, { width, height }: Size = { width: 0, height: 0 }): PaperItemHandle | null {
    const isWritten = item.kind === 'text' || item.kind === 'math' || item.kind === 'list';
    // This changes the caller's item before it is emitted, so the op and the returned handle agree
    // on the final height.
    if (isWritten) item.y = this.clearOfWords(item.x, item.y, width, height);

    const id = this.queue.newId('i');
    if (!this.queue.emit({ op: 'paperItem', id, paper: this.id, item })) return null;
    // An item without an `x` of its own gets a handle centred on 0, 0.
    const { x, y } = 'x' in item ? item : { x: 0, y: 0 };
    const box = rectRecord(x - width / 2, y - height / 2, width, height);
    // Refused words are not recorded and so block nothing. Other kinds, such as shapes, neither
    // move nor make words move.
    if (isWritten) this.wordsOnCard.push(box);
    return Object.freeze({ ...box, x, y, cx: x, cy: y, id, kind: 'paperItem', paper: this.id, type: item.kind });
  }

  /** The nearest height at which words of this size touch no earlier ones. */
  private clearOfWords(x: number, wantedY: number, width: number, height: number): number {
    const left = x - width / 2 - touchingDistance;
    const right = x + width / 2 + touchingDistance;
    const half = height / 2;
    // Nudges change only the height, so this filter holds for the whole loop.
    const inColumn = this.wordsOnCard.filter((box) => box.x < right && box.x + box.w > left);
    let y = wantedY;
    for (let nudges = 0; nudges < maximumNudges; nudges++) {
      const reach = half + touchingDistance;
      const hit = inColumn.find((box) => box.y < y + reach && box.y + box.h > y - reach);
      if (!hit) break;
      // For an earlier box at y = 200 with h = 30, and new words 30 high, the places are 255 below
      // and 175 above. Words wanted at 210 lie above its middle, 215, so 175 is tried first.
      const [below, above] = [hit.y + hit.h + nudgeGap + half, hit.y - nudgeGap - half];
      // The tolerance sends words centred on the same height below, even when rounding leaves them
      // a hair higher.
      const isHigher = y < hit.y + hit.h / 2 - roundingError;
      const nearest = (isHigher ? [above, below] : [below, above]).find(
        (place) => place - half >= this.area.top && place + half <= this.area.bottom,
      );
      // With no room on either side, the words stay at the height reached so far.
      if (nearest === undefined) break;
      y = nearest;
    }
    return y;
  }
}
