import type { PaperArrow, PaperArrowEnd, PaperItem } from '@common/drawing/paperItem';
import { distance, type Point, pointFromPair } from '@common/geometry/point';
import { boundsOfPoints, containsPoint, inflateRect, type Rect, rectCenter } from '@common/geometry/rect';
import { fullTurn } from '@common/numbers';
import { pointAtAngle } from '../../style/outlines';
import { obstacleMargin } from '../obstacles';
import { type CardItem, hasWords, type Placement } from '../paperGeometry';
import { RowIndex } from '../rowIndex';
import { type ArrowCurve, controlPoint, curveSteps, edgePoint, pointOnCurve } from './arrowCurve';

export interface ArrowRoute extends ArrowCurve {
  id: string;
  arrow: PaperArrow;
}

type End = 'start' | 'end';
type Anchor = Placement | Point;
interface RouteEnd {
  route: ArrowRoute;
  end: End;
}
interface Solid {
  placement: Placement;
  box: Rect;
}

/** No hand draws a straight line. */
const slightBend = 0.05;
const detours = [0, 0.28, -0.28, 0.5, -0.5];
/** Its sides are in half turns: top, right, left, bottom. */
const loop = { sides: [-0.5, 0, 1, 0.5], halfAngle: 0.55, height: 42 };
const edgeGaps: Record<End, number> = { start: 9, end: 11 };
/** At either end, where an arrow is bound to be close to things. */
const uncheckedSamples = 2;
const spread = { widestAngle: 0.45, slack: 1.6, passes: 3 };
const roundShapes = new Set(['dot', 'circle', 'ring', 'disk', 'glow', 'ellipse']);

/** An arrow that ends at something without a place of its own is left out. */
export function routeArrows(items: readonly CardItem[], placements: Placement[]): ArrowRoute[] {
  const byId = new Map(placements.map((placement) => [placement.id, placement]));
  const anchorOf = (end: PaperArrowEnd) => (typeof end === 'string' ? byId.get(end) : pointFromPair(end));
  const solids = new RowIndex<Solid>();
  for (const placement of placements.filter(hasWords)) {
    solids.add({ placement, box: inflateRect(placement.geometry.box, obstacleMargin) });
  }

  const routes = items.flatMap(({ id, item }) => {
    if (item.kind !== 'arrow') return [];
    const [from, to] = [anchorOf(item.from), anchorOf(item.to)];
    const curve = from && to && clearestCurve(from, to, item.bend || slightBend, solids);
    return curve ? { id, arrow: item, start: curve.start, end: curve.end, bend: curve.bend } : [];
  });
  for (const [target, ends] of endsByItem(routes)) {
    const placement = typeof target === 'string' && byId.get(target);
    if (placement && ends.length > 1) spreadEnds(placement, ends);
  }
  return routes;
}

/** The ways that an arrow could take, the most wanted first. */
function* waysBetween(from: Anchor, to: Anchor, askedBend: number): Generator<ArrowCurve> {
  if (from === to && 'geometry' in from) for (const side of loop.sides) yield loopOn(from, side * Math.PI);
  else for (const detour of detours) yield endsFor(from, to, askedBend + detour);
}

function clearestCurve(from: Anchor, to: Anchor, askedBend: number, solids: RowIndex<Solid>): ArrowCurve | undefined {
  let best: ArrowCurve | undefined;
  let fewestHits = Infinity;
  for (const curve of waysBetween(from, to, askedBend)) {
    const hits = hitsAlong(curve, solids, [from, to]);
    if (hits < fewestHits) [best, fewestHits] = [curve, hits];
    if (hits === 0) break;
  }
  return best;
}

/** An arrow from an item to itself arches over one of its sides, clockwise. */
function loopOn(placement: Placement, angle: number): ArrowCurve {
  const center = rectCenter(placement.geometry.box);
  const start = pointOn(placement, pointAtAngle(center, angle - loop.halfAngle, 1), 'start');
  const end = pointOn(placement, pointAtAngle(center, angle + loop.halfAngle, 1), 'end');
  return { start, end, bend: (-2 * loop.height) / distance(start, end) };
}

function endsFor(from: Anchor, to: Anchor, bend: number): ArrowCurve {
  const centerOf = (anchor: Anchor) => ('geometry' in anchor ? rectCenter(anchor.geometry.box) : anchor);
  const toward = controlPoint({ start: centerOf(from), end: centerOf(to), bend });
  return { start: pointOn(from, toward, 'start'), end: pointOn(to, toward, 'end'), bend };
}

function pointOn(anchor: Anchor, toward: Point, end: End): Point {
  return 'geometry' in anchor ? edgePoint(anchor.geometry.box, toward, isRound(anchor.item), edgeGaps[end]) : anchor;
}

function isRound(item: PaperItem): boolean {
  return 'shape' in item && roundShapes.has(item.shape);
}

function hitsAlong(curve: ArrowCurve, solids: RowIndex<Solid>, skipped: Anchor[]): number {
  // The curve lies within these three points, and most arrows have nothing there to sample it for.
  const bounds = boundsOfPoints([curve.start, controlPoint(curve), curve.end]);
  let hits = 0;
  for (const { placement, box } of solids.overlapping(bounds)) {
    if (skipped.includes(placement)) continue;
    for (let step = uncheckedSamples; step <= curveSteps - uncheckedSamples; step++) {
      if (containsPoint(box, pointOnCurve(curve, step))) hits++;
    }
  }
  return hits;
}

function endsByItem(routes: ArrowRoute[]): Map<PaperArrowEnd, RouteEnd[]> {
  const ends = routes.flatMap((route): RouteEnd[] => [
    { route, end: 'start' },
    { route, end: 'end' },
  ]);
  return Map.groupBy(ends, ({ route: { arrow }, end }) => (end === 'start' ? arrow.from : arrow.to));
}

/** Arrows that meet an item from the same side are fanned out along its edge. */
function spreadEnds(placement: Placement, ends: RouteEnd[]): void {
  const center = rectCenter(placement.geometry.box);
  const fan = ends
    .map(({ route, end }) => ({ route, end, angle: Math.atan2(route[end].y - center.y, route[end].x - center.x) }))
    .sort((first, second) => first.angle - second.angle);
  const leastGap = Math.min(spread.widestAngle, fullTurn / fan.length / spread.slack);

  for (let pass = 0; pass < spread.passes; pass++) {
    for (const [index, spoke] of fan.entries()) {
      // The last and the first are neighbours too: the angles wrap around at the item's left.
      const next = fan[(index + 1) % fan.length] ?? spoke;
      const gap = next.angle - spoke.angle + (index === fan.length - 1 ? fullTurn : 0);
      const nudge = Math.max(0, leastGap - gap) / 2;
      spoke.angle -= nudge;
      next.angle += nudge;
    }
  }
  for (const { route, end, angle } of fan) route[end] = pointOn(placement, pointAtAngle(center, angle, 1), end);
}
