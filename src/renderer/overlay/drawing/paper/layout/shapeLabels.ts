import type { PaperShape } from '@common/drawing/paperItem';
import { type Point, translate } from '@common/geometry/point';
import { inflateRect, type Rect, rectCenter } from '@common/geometry/rect';
import { sum } from '@common/numbers';
import { type LaidOutLine, wrapText, writeLines } from '../text/handLines';
import type { TextMeasure } from '../text/textMeasure';
import type { Obstacles } from './obstacles';
import type { GeometryOf, Placement, ShapeLabel } from './paperGeometry';
import { nearestOnLine } from './polylines';
import { shapeOutline } from './shapeOutline';

interface Spot {
  side: PaperShape['labelSide'];
  /** The leader touches the shape at its nearest point to this. */
  anchor: Point;
  textPoint: Point;
}

const shapeLabelFont = 19;
const shapeLabelWrap = 190;
const leaderLengths = [34, 76];
const leaderGap = 5;
const curveReach = 10;
const labelMargin = 3;
/** Against a square unit of overlap: a unit beyond the room, and each place further down the order of preference. */
const costs = { outside: 400, rank: 6, clearEnough: 7 };

export function placeShapeLabels(
  placements: Placement[],
  room: Rect,
  obstacles: Obstacles,
  measure: TextMeasure,
): void {
  for (const placement of placements) {
    const { item, geometry } = placement;
    if (item.kind !== 'shape' || geometry.kind !== 'shape' || !item.label) continue;
    const lines = wrapText(item.label, shapeLabelFont, shapeLabelWrap, measure);
    const label =
      item.labelSide === 'inside'
        ? labelInside(lines, geometry.box)
        : bestLabel(lines, spotsAround(item, geometry), shapeOutline(item, geometry), room, obstacles);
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

/** In order of preference. */
function spotsAround(shape: PaperShape, { box, points }: GeometryOf<'shape'>): Spot[] {
  const onCurve = shape.shape === 'curve' ? points[Math.floor(points.length / 2)] : undefined;
  const middle = onCurve ?? rectCenter(box);
  const [rx, ry] = onCurve ? [curveReach, curveReach] : [box.width / 2, box.height / 2];
  const at = (dx: number, dy: number) => translate(middle, dx, dy);

  const spots = leaderLengths.flatMap((length): Spot[] => {
    const beside = (across: number, down: number): Spot => ({
      side: across > 0 ? 'right' : 'left',
      anchor: at(across * 0.92 * rx, down * 0.38 * ry),
      textPoint: at(across * (rx + length), down * (0.38 * ry + 0.55 * length)),
    });
    const overOrUnder = (down: number): Spot => ({
      side: down > 0 ? 'bottom' : 'top',
      anchor: at(0.3 * rx, down * 0.95 * ry),
      textPoint: at(0.3 * rx + 18, down * (ry + length)),
    });
    return [beside(1, -1), beside(-1, -1), overOrUnder(-1), overOrUnder(1), beside(1, 1), beside(-1, 1)];
  });
  return [...spots.filter((spot) => spot.side === shape.labelSide), ...spots];
}

function bestLabel(
  lines: LaidOutLine[],
  spots: Spot[],
  outline: Point[],
  room: Rect,
  obstacles: Obstacles,
): ShapeLabel | null {
  let best: ShapeLabel | null = null;
  let lowestCost = Infinity;
  for (const [rank, spot] of spots.entries()) {
    const label = labelAt(lines, spot, outline);
    const box = inflateRect(label.box, labelMargin);
    const cost = obstacles.costOf(box) + reachBeyond(box, room) * costs.outside + rank * costs.rank;
    if (cost < lowestCost) [best, lowestCost] = [label, cost];
    if (cost < costs.clearEnough * (rank + 1)) break;
  }
  return best;
}

function labelAt(lines: LaidOutLine[], { side, anchor, textPoint }: Spot, outline: Point[]): ShapeLabel {
  const isLeft = side === 'left';
  const block = writeLines(lines, shapeLabelFont, textPoint.x, textPoint.y, isLeft ? 'right' : 'left');
  return {
    ...block,
    leader: [nearestOnLine(outline, anchor), translate(textPoint, isLeft ? leaderGap : -leaderGap, 0)],
  };
}

/** Summed over the four sides. */
function reachBeyond(box: Rect, room: Rect): number {
  const [left, top] = [room.x - box.x, room.y - box.y];
  const sides = [left, top, box.width - left - room.width, box.height - top - room.height];
  return sum(sides.map((reach) => Math.max(0, reach)));
}
