import { isDeepStrictEqual } from 'node:util';
import type { DrawingItemOf } from '@common/drawing/drawingItem';
import { translate } from '@common/geometry/point';
import { roundRect, type Size, unionOfRects } from '@common/geometry/rect';
import type { DisplayRect } from '@common/geometry/spaces';
import type { DrawingBoard } from '../drawingBoard';
import { cardMargin, centeredCardTop, minimumCardWidth, widestCard } from './displayRoom';
import { followupsUnder } from './followupPlacement';

type Card = DrawingItemOf<'paper'>;
type Span = { left: number; width: number };

const gap = 18;

/**
 * The place of a new card at the right end of a row with the cards that are up, in slots of one width.
 * The older cards are moved and resized, and give way only as far as the row cannot hold them.
 */
export function tileBeside(
  board: DrawingBoard,
  wanted: DisplayRect,
  size: Card['size'],
  display: Size,
  notes: string[],
): DisplayRect {
  const span = spanBesideFreeStages(board, display);
  for (const card of cardsInTheWay(board, display)) {
    notes.push(`there was no room for another card, so ${cardName(board, card)} was taken down`);
    board.replace(card.id);
  }
  if (capacityOf(span) < 1) return wanted;

  const cards = cardsInOrderOfGivingWay(board);
  const count = cards.length + 1;
  const slotWidth = Math.min(Math.max(wanted.width, minimumCardWidth), (span.width - gap * (count - 1)) / count);
  const left = span.left + (span.width - (count * slotWidth + gap * (count - 1))) / 2;
  // A tall card stays narrower than its slot, or it would run off the bottom of the display.
  const fitted = ([across, down]: Card['size']): Size => {
    const width = Math.round(Math.min(slotWidth, widestCard([across, down], display)));
    return { width, height: Math.round((width * down) / across) };
  };
  const y = centeredCardTop(Math.max(fitted(size).height, ...cards.map((card) => fitted(card.size).height)), display);
  const slot = (index: number, cardSize: Card['size']): DisplayRect => {
    const { width, height } = fitted(cardSize);
    const spare = Math.round(slotWidth) - width;
    return { x: Math.round(left + index * (slotWidth + gap) + spare / 2), y, width, height };
  };

  for (const [index, card] of cards.entries()) resizeCard(board, card, slot(index, card.size));
  return slot(cards.length, size);
}

/** The cards that one more in the row would push out. */
export function cardsInTheWay(board: DrawingBoard, display: Size): Card[] {
  const cards = cardsInOrderOfGivingWay(board);
  return cards.slice(0, Math.max(0, cards.length + 1 - capacityOf(spanBesideFreeStages(board, display))));
}

/** In words for the brain. */
export function cardName(board: DrawingBoard, { id, title }: Card): string {
  const hasModel = board.all('scene').some(({ paperId }) => paperId === id);
  return `the card "${title}"${hasModel ? ' with its 3d model' : ''}`;
}

function capacityOf(span: Span): number {
  return Math.floor((span.width + gap) / (minimumCardWidth + gap));
}

/** Oldest first, but a model took the longest to build and is the last to go. */
function cardsInOrderOfGivingWay(board: DrawingBoard): Card[] {
  const carriers = new Set(board.all('scene').map((scene) => scene.paperId));
  return board.all('paper').sort((first, second) => Number(carriers.has(first.id)) - Number(carriers.has(second.id)));
}

function spanBesideFreeStages(board: DrawingBoard, display: Size): Span {
  const between = (left: number, right: number) => ({ left, width: right - left });
  const stages = board.all('scene').flatMap((scene) => (scene.paperId ? [] : board.boundsOf(scene)));
  if (stages.length === 0) return between(cardMargin, display.width - cardMargin);

  const block = unionOfRects(stages);
  const leftSide = between(cardMargin, block.x - gap);
  const rightSide = between(block.x + block.width + gap, display.width - cardMargin);
  return leftSide.width > rightSide.width ? leftSide : rightSide;
}

/** Has the user see the card at `bounds`, with its scenes and follow-ups in step. */
function resizeCard(board: DrawingBoard, card: Card, bounds: DisplayRect): void {
  // The overlay goes on adding the user's drag, so it is taken off here.
  const { dx, dy } = board.userChangeOf(card);
  const rect = translate(bounds, -dx, -dy);
  const old = card.rect;
  if (isDeepStrictEqual(rect, old)) return;

  const scale = rect.width / old.width;
  const scaled = ({ x, y, width, height }: DisplayRect) =>
    roundRect({
      x: rect.x + (x - old.x) * scale,
      y: rect.y + (y - old.y) * scale,
      width: width * scale,
      height: height * scale,
    });
  const riders = [...board.all('scene'), ...board.all('followups')].filter(({ paperId }) => paperId === card.id);
  card.rect = rect;
  for (const rider of riders) rider.rect = rider.type === 'scene' ? scaled(rider.rect) : followupsUnder(rect);
  board.replacements.push(card, ...riders);
}
