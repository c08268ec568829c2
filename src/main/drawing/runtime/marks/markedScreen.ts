import type { PointPair, ScreenMark } from '@common/drawing/screenMark';
import { type Box, maximumMarkLengths } from '../../protocol';
import { type Options, textOf } from '../arguments';
import type { OpQueue } from '../opQueue';
import { type RectRecord, rectRecord } from '../rectRecord';
import type { ScreenItems, Target } from './screenItems';

export type MarkHandle = Readonly<RectRecord & { id: string; kind: 'mark'; type: ScreenMark['kind'] }>;

const wordKinds = new Set(['pill', 'badge', 'text', 'write']);
const pill = { fontSize: 13, height: 26 };
const gap = 12;
const margins = { side: 4, top: 28 };
const offScreenCost = 1e9;
/** Covering a word of Pavu's own is worse than covering the screen's. */
const placedWordWeight = 3;
/** Sides come in order of preference, and one is given up only for a real gain. */
const negligibleCost = 40;

export function estimateTextWidth(words: string, size: number): number {
  return words.length * size * 0.55 + 22;
}

/** The screen with the turn's marks on it: emits marks, and finds room for words beside a target. */
export class MarkedScreen {
  private readonly placedWords: Box[] = [];

  constructor(
    readonly size: { w: number; h: number },
    readonly items: ScreenItems,
    private readonly queue: OpQueue,
  ) {}

  addMark(mark: ScreenMark, options: Options, { x, y, w, h }: Box): MarkHandle | null {
    const id = this.queue.newId('k');
    if (!this.queue.emit({ op: 'mark', id, mark, dashed: Boolean(options.dashed) })) return null;
    const bounds = rectRecord(x, y, w, h);
    if (wordKinds.has(mark.kind)) this.placedWords.push(bounds);
    if (options.label) this.pillBeside(bounds, options.label, options.side);
    return Object.freeze({ id, kind: 'mark', type: mark.kind, ...bounds });
  }

  pillAt([x, y]: PointPair, words: unknown, options: Options): MarkHandle | null {
    const text = textOf(words, maximumMarkLengths.pill);
    const w = estimateTextWidth(text, pill.fontSize);
    return this.addMark({ kind: 'pill', x, y, text }, options, boxAround([x, y], w, pill.height));
  }

  pillBeside(target: Target, words: unknown, side: unknown): MarkHandle | null {
    const width = estimateTextWidth(textOf(words, maximumMarkLengths.pill), pill.fontSize);
    return this.pillAt(this.besideCenter(target, width, pill.height, side), words, {});
  }

  /** The centre for words of this size: on the side asked for, or else where they cover the least. */
  besideCenter(target: Target, width: number, height: number, side: unknown): PointPair {
    const line = this.items.lineAround(target);
    const right: PointPair = [line.right + gap + width / 2, line.cy];
    const centers = new Map<unknown, PointPair>([
      ['right', right],
      ['left', [line.x - gap - width / 2, line.cy]],
      ['above', [target.cx, line.y - gap - height / 2]],
      ['below', [target.cx, line.bottom + gap + height / 2]],
    ]);
    const asked = centers.get(side);
    if (asked) return asked;

    let best = { center: right, cost: Number.POSITIVE_INFINITY };
    for (const center of centers.values()) {
      const cost = this.costOf(boxAround(center, width, height));
      if (cost < best.cost - negligibleCost) best = { center, cost };
      if (best.cost <= negligibleCost) break;
    }
    return best.center;
  }

  private costOf(box: Box): number {
    const isInside =
      box.x >= margins.side &&
      box.y >= margins.top &&
      box.x + box.w <= this.size.w - margins.side &&
      box.y + box.h <= this.size.h - margins.side;
    if (!isInside) return offScreenCost;
    return coveredArea(box, this.items.all) + placedWordWeight * coveredArea(box, this.placedWords);
  }
}

export function boxAround([x, y]: PointPair, w: number, h: number): Box {
  return { x: x - w / 2, y: y - h / 2, w, h };
}

/** The runtime's hottest loop, in an interpreter: most boxes are ruled out without a call or an allocation. */
function coveredArea({ x, y, w, h }: Box, others: readonly Box[]): number {
  const right = x + w;
  const bottom = y + h;
  let area = 0;
  for (const other of others) {
    if (other.y >= bottom || other.y + other.h <= y || other.x >= right || other.x + other.w <= x) continue;
    const width = Math.min(right, other.x + other.w) - Math.max(x, other.x);
    area += width * (Math.min(bottom, other.y + other.h) - Math.max(y, other.y));
  }
  return area;
}
