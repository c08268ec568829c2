/*
 * Turns routed arrows into sampled curves, heads, token positions and placed labels. `traceArrow`
 * works out all that depends on one arrow alone, including every spot its label could take.
 * `layOutArrows` then runs in two passes: the lines and heads of all arrows join the obstacles,
 * and after that each label takes its clearest spot and becomes an obstacle to the labels after
 * it. The order of the routes therefore decides which label chooses first.
 */
import type { PaperArrow } from '@common/drawing/paperItem';
import { distance, type Point } from '@common/geometry/point';
import { boundsOfPoints, inflateRect } from '@common/geometry/rect';
import { pointAtAngle } from '../../style/outlines';
import { layOutLine, type WrittenBlock, writeLines } from '../../text/handLines';
import type { TextMeasure } from '../../text/textMeasure';
import type { Obstacles } from '../obstacles';
import { oncePerItem } from '../oncePerItem';
import type { GeometryOf, LabelChoice } from '../paperGeometry';
import { type ArrowCurve, curveSteps, normalOf, pointOnCurve, sampleCurve } from './arrowCurve';
import type { ArrowRoute } from './arrowRoutes';

type ArrowHead = [barb: Point, tip: Point, otherBarb: Point];
type ArrowGeometry = GeometryOf<'arrow'>;

const head = { longest: 17, lengthShare: 0.3, barbAngle: 0.45, aimingSteps: 2 };
const arrowLabelSize = 16;
const labelGap = { least: 14, overOrUnder: 4, forTokens: 6, atEnds: 3 };
/** A label that is longer than its arrow backs away by these until it clears the arrow's ends. */
const labelRetreats = [0, 12, 24, 36];

/**
 * The barbs spread 0.45 radians to either side of the direction from the tip back to `from`, which
 * sets only the direction, not the length.
 */
export function arrowHead(tip: Point, from: Point, length: number): ArrowHead {
  const back = Math.atan2(from.y - tip.y, from.x - tip.x);
  return [pointAtAngle(tip, back - head.barbAngle, length), tip, pointAtAngle(tip, back + head.barbAngle, length)];
}

/** The head at the end, and for a double arrow the one at the start. */
export function arrowHeads(curve: ArrowCurve, isDouble: boolean): ArrowHead[] {
  const { start, end } = curve;
  // An arrow 40 long gets barbs of 12; from about 57 on they stay at 17.
  const length = Math.min(head.longest, head.lengthShare * distance(start, end));
  // Aiming from two steps before the tip, rather than from the start, lets the head follow the
  // bend.
  const atEnd = arrowHead(end, pointOnCurve(curve, curveSteps - head.aimingSteps), length);
  return isDouble ? [atEnd, arrowHead(start, pointOnCurve(curve, head.aimingSteps), length)] : [atEnd];
}

/** An arrow's geometry without its label, and with it in each spot that it could take. */
const traceArrow = oncePerItem(
  (arrow: PaperArrow, measure: TextMeasure, x1: number, y1: number, x2: number, y2: number, bend: number) => {
    // The ends come in as plain numbers because those compare by value, which newly made points
    // would not. Nothing here may depend on the obstacles, which vary with the other items.
    const curve = { start: { x: x1, y: y1 }, end: { x: x2, y: y2 }, bend };
    const samples = sampleCurve(curve);
    const tokenPoints = spreadAlong(curve, arrow.tokens?.count ?? 0);
    const bare: ArrowGeometry = {
      kind: 'arrow',
      box: boundsOfPoints(samples),
      curve,
      samples,
      tokenPoints,
      label: null,
    };
    // The tested box is 3 wider at the left and right than the text; the box that later joins the
    // obstacles is the text's own.
    const choices = labelSpots(arrow, curve, measure).map(
      (label): LabelChoice<'arrow'> => ({
        labelBox: inflateRect(label.box, labelGap.atEnds, 0),
        geometry: { ...bare, label },
      }),
    );
    return { bare, choices, heads: arrowHeads(curve, arrow.double) };
  },
);

/** Each arrow's geometry by its id. All their lines join the obstacles first, so that every label keeps off them. */
export function layOutArrows(
  routes: ArrowRoute[],
  obstacles: Obstacles,
  measure: TextMeasure,
): Map<string, ArrowGeometry> {
  const traced = routes.map(({ id, arrow, start, end, bend }) => {
    const { bare, choices, heads } = traceArrow(arrow, measure, start.x, start.y, end.x, end.y, bend);
    obstacles.addLine(bare.samples, bare.box);
    for (const barbs of heads) obstacles.addLine(barbs);
    return { id, bare, choices };
  });
  const arrows = new Map<string, ArrowGeometry>();
  for (const { id, bare, choices } of traced) {
    // `bare` is for arrows without a label, which have no choices.
    const geometry = clearestOf(choices, obstacles) ?? bare;
    if (geometry.label) obstacles.addBox(geometry.label.box);
    arrows.set(id, geometry);
  }
  return arrows;
}

function spreadAlong(curve: ArrowCurve, count: number): Point[] {
  // The ends stay free: three tokens sit at steps 7.5, 15 and 22.5 of 30.
  return Array.from({ length: count }, (_, index) => pointOnCurve(curve, ((index + 1) / (count + 1)) * curveSteps));
}

/** Beside the arrow's middle, the outside of its bow before the inside. */
function labelSpots({ label, tokens }: PaperArrow, curve: ArrowCurve, measure: TextMeasure): WrittenBlock[] {
  if (!label) return [];
  const line = layOutLine(label, arrowLabelSize, measure);
  const middle = pointOnCurve(curve, curveSteps / 2);
  const normal = normalOf(curve);
  const gap = labelGap.least + (tokens ? labelGap.forTokens : 0);
  // Beside a vertical arrow, half the text's width is added: a label 60 wide is centred 44 away,
  // so its near edge keeps the gap of 14. Over a level arrow the distance is 18.
  const offset = gap + Math.abs(normal.y) * labelGap.overOrUnder + (Math.abs(normal.x) * line.width) / 2;
  const outward = Math.sign(curve.bend) || 1;
  return labelRetreats
    .flatMap((retreat) => [outward, -outward].map((side) => (offset + retreat) * side))
    .map((reach) =>
      writeLines([line], arrowLabelSize, middle.x + normal.x * reach, middle.y + normal.y * reach, 'center'),
    );
}

/** A later choice wins only by being much clearer. */
function clearestOf(choices: LabelChoice<'arrow'>[], obstacles: Obstacles): ArrowGeometry | undefined {
  let best: ArrowGeometry | undefined;
  let leastCost = Infinity;
  for (const { labelBox, geometry } of choices) {
    const cost = obstacles.costOf(labelBox);
    // With costs of 10, 6 and 4, the second spot is not below half of 10 and is passed over, but
    // the third wins.
    if (cost < leastCost / 2) [best, leastCost] = [geometry, cost];
    if (cost === 0) break;
  }
  return best;
}
