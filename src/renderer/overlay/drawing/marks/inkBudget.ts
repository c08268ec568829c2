import { markBounds } from '@common/drawing/markBounds';
import type { ScreenMark } from '@common/drawing/screenMark';
import { inflateRect, overlapArea } from '@common/geometry/rect';
import type { DisplayRect } from '@common/geometry/spaces';
import { sum } from '@common/numbers';
import type { InkStroke } from '../../ink/inkStroke';

/** In square points of blurred ink: a dozen marks as large as a laptop's screen. */
export const glowBudget = 16_000_000;

const glowReach = 26;
const glowCosts = { stroke: 10_000, length: 50 };
const mostDashes = { glowing: 400, flat: 60 };

export function glowCostOf(mark: ScreenMark, strokes: readonly InkStroke[], area: DisplayRect): number {
  const blurred = overlapArea(inflateRect(markBounds(mark), glowReach), area);
  return blurred + sum(strokes.map(({ length }) => glowCosts.stroke + glowCosts.length * length));
}

/** The stroke with its dashes long enough to be few; a flat one also goes without its glow. */
export function coarsened(stroke: InkStroke, isFlat: boolean): InkStroke {
  const { length, dash, tracedDash } = stroke;
  const stretch = Math.max(1, length / sum(dash ?? tracedDash ?? [length]) / mostDashes[isFlat ? 'flat' : 'glowing']);
  return {
    ...stroke,
    isFlat,
    dash: dash?.map((piece) => piece * stretch),
    tracedDash: tracedDash && [tracedDash[0] * stretch, tracedDash[1] * stretch],
  };
}
