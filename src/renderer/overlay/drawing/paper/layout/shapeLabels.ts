import type { PaperShape } from '@common/drawing/paperItem';
import { type Point, translate } from '@common/geometry/point';
import { inflateRect, type Rect, rectAround, rectCenter } from '@common/geometry/rect';
import { sum } from '@common/numbers';
import { type LaidOutLine, type WrittenBlock, wrapText, writeLines } from '../text/handLines';
import type { TextMeasure } from '../text/textMeasure';
import type { Obstacles } from './obstacles';
import { oncePerItem } from './oncePerItem';
import type { GeometryOf, Placement, ShapeLabel } from './paperGeometry';
import { nearestOnLine } from './polylines';
import { shapeOutline } from './shapeOutline';

interface Spot {
  side: PaperShape['labelSide'];
  /** -1 above the shape's middle, 1 below it. */
  down: number;
  /** Of the leader. */
  length: number;
}

const shapeLabelFont = 19;
const shapeLabelWrap = 190;
/** In order of preference. */
const spots = [34, 76].flatMap((length): Spot[] => [
  { side: 'right', down: -1, length },
  { side: 'left', down: -1, length },
  { side: 'top', down: -1, length },
  { side: 'bottom', down: 1, length },
  { side: 'right', down: 1, length },
  { side: 'left', down: 1, length },
]);
const leaderGap = 5;
const curveReach = 10;
const labelMargin = 3;
/** Against a square unit of overlap: a unit beyond the room, and each place further down the order of preference. */
const costs = { outside: 400, rank: 6, clearEnough: 7 };

const labelLinesOf = oncePerItem(({ label = '' }: PaperShape, measure: TextMeasure) =>
  wrapText(label, shapeLabelFont, shapeLabelWrap, measure),
);

export function placeShapeLabels(
  placements: Placement[],
  room: Rect,
  obstacles: Obstacles,
  measure: TextMeasure,
): void {
  const costOf = (box: Rect) => obstacles.costOf(box) + reachBeyond(box, room) * costs.outside;
  for (const placement of placements) {
    const { item, geometry } = placement;
    if (item.kind !== 'shape' || geometry.kind !== 'shape' || !item.label) continue;
    const lines = labelLinesOf(item, measure);
    const label =
      item.labelSide === 'inside' ? labelInside(lines, geometry.box) : labelBeside(lines, item, geometry, costOf);
    if (!label) continue;
    placement.geometry = { ...geometry, label };
    obstacles.addBox(label.box);
    obstacles.addLine(label.leader);
  }
}

function labelInside(lines: LaidOutLine[], box: Rect): ShapeLabel {
  const { x, y } = rectCenter(box);
  return { ...writeLines(lines, shapeLabelFont, x, y, 'center'), leader: [] };
}

/** What a label stands off from: the shape's box, or a little room about the middle of a curve. */
function reachOf(shape: PaperShape, { box, points }: GeometryOf<'shape'>): Rect {
  const onCurve = shape.shape === 'curve' ? points[Math.floor(points.length / 2)] : undefined;
  return onCurve ? rectAround(onCurve, { width: 2 * curveReach, height: 2 * curveReach }) : box;
}

function pointsOf({ side, down, length }: Spot, reach: Rect): { anchor: Point; textPoint: Point } {
  const middle = rectCenter(reach);
  const [rx, ry] = [reach.width / 2, reach.height / 2];
  const at = (dx: number, dy: number) => ({ x: middle.x + dx, y: middle.y + dy });
  if (side === 'top' || side === 'bottom') {
    return { anchor: at(0.3 * rx, down * 0.95 * ry), textPoint: at(0.3 * rx + 18, down * (ry + length)) };
  }
  const across = side === 'right' ? 1 : -1;
  return {
    anchor: at(across * 0.92 * rx, down * 0.38 * ry),
    textPoint: at(across * (rx + length), down * (0.38 * ry + 0.55 * length)),
  };
}

function labelBeside(
  lines: LaidOutLine[],
  shape: PaperShape,
  geometry: GeometryOf<'shape'>,
  costOf: (box: Rect) => number,
): ShapeLabel | null {
  const reach = reachOf(shape, geometry);
  let best: { block: WrittenBlock; anchor: Point; textPoint: Point; cost: number } | null = null;
  for (const [rank, spot] of [...spots.filter(({ side }) => side === shape.labelSide), ...spots].entries()) {
    const { anchor, textPoint } = pointsOf(spot, reach);
    const block = writeLines(lines, shapeLabelFont, textPoint.x, textPoint.y, spot.side === 'left' ? 'right' : 'left');
    const cost = costOf(inflateRect(block.box, labelMargin)) + rank * costs.rank;
    if (!best || cost < best.cost) best = { block, anchor, textPoint, cost };
    if (cost < costs.clearEnough * (rank + 1)) break;
  }
  if (!best) return null;

  const { block, anchor, textPoint } = best;
  const besideWords = translate(textPoint, block.align === 'right' ? leaderGap : -leaderGap, 0);
  return { ...block, leader: [nearestOnLine(shapeOutline(shape, geometry), anchor), besideWords] };
}

/** Summed over the four sides. */
function reachBeyond(box: Rect, room: Rect): number {
  const [left, top] = [room.x - box.x, room.y - box.y];
  const sides = [left, top, box.width - left - room.width, box.height - top - room.height];
  return sum(sides.map((reach) => Math.max(0, reach)));
}
