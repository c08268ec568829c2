import type { PaperArrow } from '@common/drawing/paperItem';
import { distance, type Point } from '@common/geometry/point';
import { boundsOfPoints, inflateRect } from '@common/geometry/rect';
import { pointAtAngle } from '../../style/outlines';
import { type LaidOutLine, layOutLine, type WrittenBlock, writeLines } from '../../text/handLines';
import type { TextMeasure } from '../../text/textMeasure';
import type { Obstacles } from '../obstacles';
import { oncePerItem } from '../oncePerItem';
import type { GeometryOf } from '../paperGeometry';
import { type ArrowCurve, curveSteps, normalOf, pointOnCurve, sampleCurve } from './arrowCurve';
import type { ArrowRoute } from './arrowRoutes';

type ArrowHead = [barb: Point, tip: Point, otherBarb: Point];

const head = { longest: 17, lengthShare: 0.3, barbAngle: 0.45, aimingSteps: 2 };
const arrowLabelSize = 16;
const labelGap = { least: 14, overOrUnder: 4, forTokens: 6, atEnds: 3 };
/** A label that is longer than its arrow backs away by these until it clears the arrow's ends. */
const labelRetreats = [0, 12, 24, 36];

export function arrowHead(tip: Point, from: Point, length: number): ArrowHead {
  const back = Math.atan2(from.y - tip.y, from.x - tip.x);
  return [pointAtAngle(tip, back - head.barbAngle, length), tip, pointAtAngle(tip, back + head.barbAngle, length)];
}

/** The head at the end, and for a double arrow the one at the start. */
export function arrowHeads(curve: ArrowCurve, isDouble: boolean): ArrowHead[] {
  const { start, end } = curve;
  const length = Math.min(head.longest, head.lengthShare * distance(start, end));
  const atEnd = arrowHead(end, pointOnCurve(curve, curveSteps - head.aimingSteps), length);
  return isDouble ? [atEnd, arrowHead(start, pointOnCurve(curve, head.aimingSteps), length)] : [atEnd];
}

const traceArrow = oncePerItem((arrow: PaperArrow, x1: number, y1: number, x2: number, y2: number, bend: number) => {
  const curve = { start: { x: x1, y: y1 }, end: { x: x2, y: y2 }, bend };
  const tokenCount = arrow.tokens?.count ?? 0;
  const tokenPoints = Array.from({ length: tokenCount }, (_, index) =>
    pointOnCurve(curve, ((index + 1) / (tokenCount + 1)) * curveSteps),
  );
  const samples = sampleCurve(curve);
  return { curve, samples, tokenPoints, box: boundsOfPoints(samples), heads: arrowHeads(curve, arrow.double) };
});

/** Each arrow's geometry by its id. All their lines join the obstacles first, so that every label keeps off them. */
export function layOutArrows(
  routes: ArrowRoute[],
  obstacles: Obstacles,
  measure: TextMeasure,
): [string, GeometryOf<'arrow'>][] {
  const traced = routes.map((route) => {
    const { arrow, start, end, bend } = route;
    const trace = traceArrow(arrow, start.x, start.y, end.x, end.y, bend);
    obstacles.addLine(trace.samples, trace.box);
    for (const barbs of trace.heads) obstacles.addLine(barbs);
    return { route, trace };
  });
  return traced.map(({ route, trace: { box, curve, samples, tokenPoints } }) => [
    route.id,
    { kind: 'arrow', box, curve, samples, tokenPoints, label: placeArrowLabel(route, obstacles, measure) },
  ]);
}

const labelLineOf = oncePerItem(({ label = '' }: PaperArrow, measure: TextMeasure) =>
  layOutLine(label, arrowLabelSize, measure),
);

function placeArrowLabel(route: ArrowRoute, obstacles: Obstacles, measure: TextMeasure): WrittenBlock | null {
  if (!route.arrow.label) return null;
  const label = clearestSpot(labelLineOf(route.arrow, measure), route, obstacles);
  obstacles.addBox(label.box);
  return label;
}

/** Beside the arrow's middle, on the outside of its bow unless the inside is much clearer. */
function clearestSpot(line: LaidOutLine, route: ArrowRoute, obstacles: Obstacles): WrittenBlock {
  const middle = pointOnCurve(route, curveSteps / 2);
  const normal = normalOf(route);
  const gap = labelGap.least + (route.arrow.tokens ? labelGap.forTokens : 0);
  const offset = gap + Math.abs(normal.y) * labelGap.overOrUnder + (Math.abs(normal.x) * line.width) / 2;
  const outward = Math.sign(route.bend) || 1;
  const tryAt = (reach: number) => {
    const label = writeLines(
      [line],
      arrowLabelSize,
      middle.x + normal.x * reach,
      middle.y + normal.y * reach,
      'center',
    );
    return { label, cost: obstacles.costOf(inflateRect(label.box, labelGap.atEnds, 0)) };
  };

  let best = tryAt(offset * outward);
  for (const retreat of labelRetreats) {
    for (const side of [outward, -outward]) {
      if (best.cost === 0) return best.label;
      const spot = tryAt((offset + retreat) * side);
      if (spot.cost < best.cost / 2) best = spot;
    }
  }
  return best.label;
}
