import { isFiniteNumber } from '@common/numbers';
import type { ScreenItem } from '../../protocol';
import { numberOr, optionsOf, pointOf, textOf } from '../arguments';
import type { OpQueue } from '../opQueue';
import { type RectRecord, rectRecord } from '../rectRecord';

/** What a mark is aimed at. It has a `ref` only when it was looked up on the screen map. */
export type Target = RectRecord & { ref?: string };
type ItemRect = Readonly<RectRecord & { id: string; ref: string; text: string }>;

const referencePattern = /^#?\s*(\d{1,4})$/;
const maximumWordsLength = 120;
/** Words that make up most of an item mean the item. */
const wholeItemRatio = 1.4;
const minimumMatchWidth = 6;

/** The screen map, and the ways in which a program names something on it. */
export class ScreenItems {
  private readonly byId: Map<number, ScreenItem>;
  private readonly lowerCaseTexts: string[];

  constructor(
    readonly all: readonly ScreenItem[],
    private readonly queue: OpQueue,
  ) {
    this.byId = new Map(all.map((item) => [item.id, item]));
    this.lowerCaseTexts = all.map((item) => item.text.toLowerCase());
  }

  item(reference: unknown): ItemRect | null {
    const item = this.lookUp(reference);
    return item ? itemRect(item) : null;
  }

  /** The item that reads so, or else the stretch of an item that does. */
  find(query: unknown, within?: unknown): ItemRect | null {
    const words = textOf(query, maximumWordsLength).toLowerCase().trim();
    if (!words) return null;
    const isScoped = within !== undefined && within !== null;
    const scope = isScoped ? [this.lookUp(within)].filter((item) => item !== undefined) : this.all;
    const texts = isScoped ? scope.map((item) => item.text.toLowerCase()) : this.lowerCaseTexts;

    const item = scope[texts.indexOf(words)] ?? scope[texts.findIndex((text) => text.includes(words))];
    if (item) return matchRect(item, words);
    this.queue.note(`nothing on screen reads "${words}"`);
    return null;
  }

  targetRect(target: unknown): Target | null {
    if (isFiniteNumber(target)) return this.item(target);
    if (typeof target === 'string') return referencePattern.test(target.trim()) ? this.item(target) : this.find(target);
    const { kind, w, h, width, height } = optionsOf(target);
    if (kind === 'paperItem') {
      // Its place is in the card's units, and would put the mark on some other spot of the screen.
      this.queue.note('use p.highlight(h) for things on the paper');
      return null;
    }
    const point = pointOf(target);
    return point && rectRecord(...point, numberOr(w, numberOr(width, 0)), numberOr(h, numberOr(height, 0)));
  }

  /** The whole line of text, for a target that is a few words of it. */
  lineAround(target: Target): RectRecord {
    const line = target.ref ? this.lookUp(target.ref) : undefined;
    return line && line.w > target.w + 1 ? rectRecord(line.x, line.y, line.w, line.h) : target;
  }

  private lookUp(reference: unknown): ScreenItem | undefined {
    const text = textOf(reference, maximumWordsLength);
    const item = this.byId.get(Number(referencePattern.exec(text.trim())?.[1]));
    if (!item) this.queue.note(`there's no screen item ${text}`);
    return item;
  }
}

function itemRect({ id, text, x, y, w, h }: ScreenItem): ItemRect {
  const ref = `#${id}`;
  return Object.freeze({ ...rectRecord(x, y, w, h), id: ref, ref, text });
}

function matchRect(item: ScreenItem, words: string): ItemRect {
  const { text } = item;
  if (text.length < wholeItemRatio * words.length) return itemRect(item);
  const start = text.toLowerCase().indexOf(words);
  return itemRect({
    ...item,
    x: item.x + (item.w * start) / text.length,
    w: Math.max(minimumMatchWidth, (item.w * words.length) / text.length),
    text: text.slice(start, start + words.length),
  });
}
