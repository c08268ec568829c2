import type { DrawingItemOf } from '@common/drawing/drawingItem';
import { markBounds } from '@common/drawing/markBounds';
import type { PaperItem, PaperShape } from '@common/drawing/paperItem';
import type { ScreenMark } from '@common/drawing/screenMark';
import { pathLength, pointFromPair } from '@common/geometry/point';
import { sum } from '@common/numbers';
import { labelOf } from '../labelledThings';
import type { OpReading } from './opReading';

// Counting items does not bound the overlay's work: one polygon can cost as much as a thousand dots.

type CostlyItem = DrawingItemOf<'mark' | 'paperItem' | 'part'>;

const budgets = {
  /** In display points of ink. */
  mark: { most: 400_000, note: 'the marks were too much ink to draw; some were left out' },
  /** In about the work of one short stroke or word. */
  paperItem: { most: 5000, note: 'the paper was too detailed to draw; some items were left out' },
  /** In points of paths and outlines. */
  part: { most: 60_000, note: 'the 3D model was too detailed to draw; some parts were left out' },
};
const inkCosts = { mark: 1000, point: 10, letter: 200, letterSize: 3 };
const paperCosts = { item: 10, token: 8, dashes: 20, row: 3, arrowGlyph: 6, superscript: 2 };
const perPaperCost = { points: 5, units: 500, characters: 8 };
/** A bare shape is light to hold, and a board of them may well be drawn anew in every beat. */
const bareShapeShare = 0.5;
const narrowestUsualText = 260;
const characterWidthEm = 0.5;
/** A text is an element of the page, placed anew in every frame. */
const partCosts = { solid: 40, text: 400 };

const knownCosts = new WeakMap<CostlyItem, number>();

/**
 * Puts the item on the board, unless it would take the overlay past its budget. What the turn drew and erased again
 * counts too, since the overlay holds that until its beat is heard.
 */
export function rememberIfAffordable<Item extends CostlyItem>(item: Item, reading: OpReading): Item | null {
  const { board, tally, notes } = reading;
  const { most, note } = budgets[item.type];
  const spent = tally.costs[item.type] ?? 0;
  if (Math.max(spent, sum(board.all(item.type).map(costOf))) + costOf(item) > most) {
    if (!notes.includes(note)) notes.push(note);
    return null;
  }
  tally.costs[item.type] = spent + costOf(item) * (isBareShape(item) ? bareShapeShare : 1);
  return board.remember(item);
}

function isBareShape(drawn: CostlyItem): boolean {
  return drawn.type === 'paperItem' && drawn.item.kind === 'shape' && !drawn.item.label && !drawn.item.points;
}

function costOf(drawn: CostlyItem): number {
  const cost = knownCosts.get(drawn) ?? estimate(drawn);
  knownCosts.set(drawn, cost);
  return cost;
}

function estimate(drawn: CostlyItem): number {
  if (drawn.type === 'mark') return inkCosts.mark + inkOf(drawn.mark);
  if (drawn.type === 'paperItem') return paperCosts.item + wordsCost(drawn.item) + linesCost(drawn.item);
  return partCosts[drawn.part.shape === 'text' ? 'text' : 'solid'] + (drawn.part.points?.length ?? 0);
}

function inkOf(mark: ScreenMark): number {
  if (mark.kind === 'path') return pathLength(mark.points.map(pointFromPair)) + inkCosts.point * mark.points.length;
  if (mark.kind === 'write') return mark.text.length * (inkCosts.letter + inkCosts.letterSize * mark.size);
  const { width, height } = markBounds(mark);
  return 2 * (width + height);
}

/** Each row, arrow and superscript is an element of its own. */
function wordsCost(item: PaperItem): number {
  const text = labelOf(item) ?? '';
  const count = (pattern: RegExp) => text.match(pattern)?.length ?? 0;
  const wraps = item.kind === 'text' || item.kind === 'list';
  const rows = wraps ? (text.length * item.size * characterWidthEm) / (item.maxWidth ?? narrowestUsualText) : 0;
  return (
    text.length / perPaperCost.characters +
    paperCosts.row * Math.min(rows, count(/\S+/g)) +
    paperCosts.arrowGlyph * count(/[→⟶⇒]|[-=]>/g) +
    paperCosts.superscript * count(/[\^¹²³ˣ⁰-ⁿ]/g)
  );
}

function linesCost(item: PaperItem): number {
  if (item.kind === 'arrow')
    return (item.dashed ? paperCosts.dashes : 0) + paperCosts.token * (item.tokens?.count ?? 0);
  if (item.kind !== 'shape') return 0;
  return (item.points?.length ?? 0) / perPaperCost.points + outlineLength(item) / perPaperCost.units;
}

/** In card units; a round shape counts as its box. */
export function outlineLength({ shape, points = [], rx, ry }: PaperShape): number {
  if (shape !== 'curve' && shape !== 'polygon') return 4 * (rx + ry);
  const corners = points.map(pointFromPair);
  return pathLength(shape === 'polygon' ? [...corners, ...corners.slice(0, 1)] : corners);
}
