/*
 * Gives each labelled shape a place for its words and, unless they go inside, a leader line to
 * them. The possible labels of a shape are built once and kept for as long as its geometry object
 * and the text measure stay the same. They are then priced against the obstacles and the card's
 * room, and the cheapest one replaces the placement's geometry. Each placed label becomes an
 * obstacle itself, so the order of the placements decides which shape chooses first.
 */
import type { PaperShape } from '@common/drawing/paperItem';
import { type Point, translate } from '@common/geometry/point';
import { inflateRect, type Rect, rectAround, rectCenter } from '@common/geometry/rect';
import { sum } from '@common/numbers';
import { type LaidOutLine, wrapText, writeLines } from '../text/handLines';
import type { TextMeasure } from '../text/textMeasure';
import type { Obstacles } from './obstacles';
import { oncePerItem } from './oncePerItem';
import type { GeometryOf, LabelChoice, Placement, ShapeLabel } from './paperGeometry';
import { nearestOnLine } from './polylines';
import { shapeOutline } from './shapeOutline';

type ShapeGeometry = GeometryOf<'shape'>;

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

/** A shape's geometry with its label in each spot that it could take, the most wanted first. */
const labelChoicesOf = oncePerItem((shape: PaperShape, geometry: ShapeGeometry, measure: TextMeasure) => {
  const lines = wrapText(shape.label ?? '', shapeLabelFont, shapeLabelWrap, measure);
  // Spots on the asked side come first and so get the lowest ranks. They turn up again in the full
  // list, where the higher rank keeps the repeat from winning. Without a labelSide nothing matches
  // and the plain order holds.
  const asked = spots.filter(({ side }) => side === shape.labelSide);
  // An inside label is the only choice, so it is taken even though it may overlap its own shape,
  // which can itself be an obstacle.
  const labels =
    shape.labelSide === 'inside'
      ? [labelInside(lines, geometry.box)]
      : [...asked, ...spots].map((spot) => labelBeside(lines, spot, shape, geometry));
  return labels.map(
    (label): LabelChoice<'shape'> => ({
      labelBox: inflateRect(label.box, labelMargin),
      geometry: { ...geometry, label },
    }),
  );
});

export function placeShapeLabels(
  placements: Placement[],
  room: Rect,
  obstacles: Obstacles,
  measure: TextMeasure,
): void {
  for (const placement of placements) {
    const { item, geometry } = placement;
    if (item.kind !== 'shape' || geometry.kind !== 'shape' || !item.label) continue;
    const labelled = cheapestOf(labelChoicesOf(item, geometry, measure), room, obstacles);
    if (!labelled?.label) continue;
    // A new geometry is put in place and the old one is left as it was, because it is shared with
    // later layouts.
    placement.geometry = labelled;
    obstacles.addBox(labelled.label.box);
    obstacles.addLine(labelled.label.leader);
  }
}

function cheapestOf(choices: LabelChoice<'shape'>[], room: Rect, obstacles: Obstacles): ShapeGeometry | undefined {
  let best: ShapeGeometry | undefined;
  let leastCost = Infinity;
  for (const [rank, { labelBox, geometry }] of choices.entries()) {
    // If a line crosses the first spot, that spot costs at least 200. A clear second spot costs 6
    // and wins.
    const cost = obstacles.costOf(labelBox) + reachBeyond(labelBox, room) * costs.outside + rank * costs.rank;
    if (cost < leastCost) [best, leastCost] = [geometry, cost];
    // Stops the search early, since later choices cost at least 6 more per rank. A clear spot at
    // rank 2 costs 12, which is under 21, so nothing after it is priced.
    if (cost < costs.clearEnough * (rank + 1)) break;
  }
  return best;
}

function labelInside(lines: LaidOutLine[], box: Rect): ShapeLabel {
  const { x, y } = rectCenter(box);
  return { ...writeLines(lines, shapeLabelFont, x, y, 'center'), leader: [] };
}

/** What a label stands off from: the shape's box, or a little room about the middle of a curve. */
function reachOf(shape: PaperShape, { box, points }: ShapeGeometry): Rect {
  // The box of a curve can be mostly empty, so the label stands off from a 20 by 20 square around
  // the middle point. Without points the box is used after all.
  const onCurve = shape.shape === 'curve' ? points[Math.floor(points.length / 2)] : undefined;
  return onCurve ? rectAround(onCurve, { width: 2 * curveReach, height: 2 * curveReach }) : box;
}

/**
 * The anchor lies just within the reach and the text point outside it. For a reach of 100 by 80,
 * side right, down -1 and length 34, they are (46, -15.2) and (84, -33.9) from the middle.
 */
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

function labelBeside(lines: LaidOutLine[], spot: Spot, shape: PaperShape, geometry: ShapeGeometry): ShapeLabel {
  const { anchor, textPoint } = pointsOf(spot, reachOf(shape, geometry));
  const isLeft = spot.side === 'left';
  // Words on the left end at the text point and all others start there, so a side label grows away
  // from the shape, however long it is.
  const block = writeLines(lines, shapeLabelFont, textPoint.x, textPoint.y, isLeft ? 'right' : 'left');
  const besideWords = translate(textPoint, isLeft ? leaderGap : -leaderGap, 0);
  // The anchor is only an estimate from the box, so it is moved to the nearest point of the
  // outline, where the leader has to touch.
  return { ...block, leader: [nearestOnLine(shapeOutline(shape, geometry), anchor), besideWords] };
}

/** Summed over the four sides. */
function reachBeyond(box: Rect, room: Rect): number {
  // Right and bottom follow from left and top: in a room from 18 to 318, a box at 10 that is 50
  // wide reaches 8 beyond the left, and its right side gives -258, which counts as 0.
  const [left, top] = [room.x - box.x, room.y - box.y];
  const sides = [left, top, box.width - left - room.width, box.height - top - room.height];
  return sum(sides.map((reach) => Math.max(0, reach)));
}
