import { type PaperShape, usualHatchGap } from '@common/drawing/paperItem';
import { sum } from '@common/numbers';
import { outlineLength } from './costs';
import type { OpReading } from './opReading';

/** Over all cards. Once they are used up, each further shape still gets its few. */
const hatchLines = { onBoard: 8000, inTurn: 16_000, mostInShape: 700, leastInShape: 12 };

/** The shape with its hatching as wide as it must be to keep within the budget of lines. */
export function withAffordableHatching(shape: PaperShape, { board, tally }: OpReading): PaperShape {
  const wanted = linesIn(shape);
  if (wanted === 0) return shape;

  const onBoard = sum(board.all('paperItem').map(({ item }) => (item.kind === 'shape' ? linesIn(item) : 0)));
  const left = Math.min(hatchLines.onBoard - onBoard, hatchLines.inTurn - (tally.costs.hatching ?? 0));
  const allowed = Math.max(hatchLines.leastInShape, Math.min(wanted, hatchLines.mostInShape, left));
  tally.costs.hatching = (tally.costs.hatching ?? 0) + Math.min(wanted, allowed);
  return wanted <= allowed ? shape : { ...shape, hatchGap: Math.ceil((usualHatchGap * wanted) / allowed) };
}

/** At most: each line has two ends on the outline, and no two lie closer than the gap. */
function linesIn(shape: PaperShape): number {
  if (shape.fill !== 'hatch' || shape.shape === 'curve') return 0;
  return outlineLength(shape) / (2 * (shape.hatchGap ?? usualHatchGap));
}
