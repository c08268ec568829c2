/*
 * Builds the outlines of hand-drawn ink, each paired with a length by which the renderer reveals
 * the line. Polylines measure that length from their points; the other shapes use cheap estimates,
 * which is enough because a finished line is painted without the revealing dash. Wobble comes from
 * fixed formulas or from seeded noise, so the same arguments give the same shape on every rebuild.
 */
import { distance, type Point, pathLength } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';
import { clamp, fullTurn } from '@common/numbers';
import type { InkPath } from './inkStroke';
import { seededNoise } from './seededNoise';

const circleSegments = 64;
/**
 * Minus 135 degrees, the upper left on a canvas, where y grows downwards.
 */
const circleStartAngle = -0.75 * Math.PI;
/**
 * About 382 degrees, so the end runs some 22 degrees past the start.
 */
const circleSweep = 2.12 * Math.PI;
const maximumArrowHeadLength = 18;
const arrowHeadSpread = 0.45;

export function emptyInkPath(): InkPath {
  return { path: new Path2D(), length: 0 };
}

export function buildPolylinePath(points: readonly Point[]): InkPath {
  const path = new Path2D();
  points.forEach(({ x, y }, index) => {
    if (index === 0) path.moveTo(x, y);
    else path.lineTo(x, y);
  });
  return { path, length: pathLength(points) };
}

/** A polyline through `segments` + 1 points of a curve that runs from progress 0 to 1. */
export function traceCurve(segments: number, pointAt: (progress: number) => Point): InkPath {
  return buildPolylinePath(Array.from({ length: segments + 1 }, (_, index) => pointAt(index / segments)));
}

/** An ellipse as a hand draws it: a little wide, opening as it goes, and running past its start. */
export function buildCirclePath(x: number, y: number, radius: number, radiusY = radius): InkPath {
  const { path } = traceCurve(circleSegments, (progress) => {
    const angle = circleStartAngle + circleSweep * progress;
    // The sine is 0 at both ends, so the loop closes 5% further out than it began and the overlap
    // shows as two lines.
    const wobble = 1 + 0.035 * Math.sin(3 * Math.PI * progress) + 0.05 * progress;
    return { x: x + Math.cos(angle) * radius * 1.08 * wobble, y: y + Math.sin(angle) * radiusY * 0.94 * wobble };
  });
  // Replaces the polyline's own length with mean radius times sweep, plus 5% for the widening; a
  // radius of 50 gives about 350.
  return { path, length: ((radius + radiusY) / 2) * circleSweep * 1.05 };
}

export function buildRoundedRectPath({ x, y, width, height }: Rect, radius: number): InkPath {
  const path = new Path2D();
  path.roundRect(x, y, width, height, radius);
  // Ignores the rounding and so comes out a little long: corners of 10 take about 17 off the real
  // outline.
  return { path, length: 2 * (width + height) };
}

export function buildUnderlinePath(x: number, y: number, width: number): InkPath {
  const path = new Path2D();
  path.moveTo(x, y);
  path.quadraticCurveTo(x + width / 2, y + 5, x + width, y - 1);
  return { path, length: 1.02 * width };
}

/** A rounded box with slightly bowed edges, whose end overlaps its start. */
export function buildHandBoxPath(
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  seed = 7 * x + 13 * y,
): InkPath {
  // The edges draw from one sequence in turn, so adding or reordering calls to `jitter` changes
  // the look of every box.
  const jitter = seededNoise(seed);
  // No more than half of either side, or opposite arcs would overlap; a negative radius counts as
  // 0.
  const corner = Math.max(0, Math.min(radius, width / 2, height / 2));
  // Starts a little way along the top edge, at most a quarter of its straight part, so that the
  // seam is not at a corner.
  const startAlong = Math.min(18, (width - 2 * corner) * 0.25);
  const [left, right, top, bottom] = [x + corner, x + width - corner, y + corner, y + height - corner];
  const start = { x: left + startAlong, y };
  // Clockwise from the top. Each edge ends where its corner's arc begins, so the order must match
  // the quarter turns computed from `index` below.
  const sides = [
    { from: start, to: { x: right, y }, arcCenter: { x: right, y: top } },
    { from: { x: x + width, y: top }, to: { x: x + width, y: bottom }, arcCenter: { x: right, y: bottom } },
    { from: { x: right, y: y + height }, to: { x: left, y: y + height }, arcCenter: { x: left, y: bottom } },
    { from: { x, y: bottom }, to: { x, y: top }, arcCenter: { x: left, y: top } },
  ];

  const path = new Path2D();
  path.moveTo(start.x, start.y);
  sides.forEach(({ from, to, arcCenter }, index) => {
    addBowedEdge(path, from, to, jitter);
    if (corner > 0) path.arc(arcCenter.x, arcCenter.y, corner, ((index - 1) * Math.PI) / 2, (index * Math.PI) / 2);
  });
  // Passes the start by up to 14 and misses it by up to 1.5 in height, as a hand would.
  const end = { x: start.x + Math.min(14, 0.08 * width), y: y + jitter() * 1.5 };
  addBowedEdge(path, { x: left, y }, end, jitter);
  // The straight edges lose eight corner lengths, the four arcs make one full turn, and
  // `startAlong` stands in for the overlap. A box of 200 by 40 with corners of 8 gives 480 - 64 +
  // 50.3 + 18, about 484.
  return { path, length: 2 * (width + height) - 8 * corner + fullTurn * corner + startAlong };
}

function addBowedEdge(path: Path2D, from: Point, to: Point, jitter: () => number): void {
  const length = distance(from, to);
  // Also keeps the division by `length` below from meeting 0. Such an edge takes no value from
  // `jitter`.
  if (length < 1) {
    path.lineTo(to.x, to.y);
    return;
  }
  // The noise picks only the side. An edge of 100 bows by 3, while one of 24 gets the minimum of
  // 2, cut to 0.8. The offset is the control point's; the curve itself moves half as far.
  const bow = Math.sign(jitter()) * clamp(0.03 * length, 2, 7) * (length <= 24 ? 0.4 : 1);
  const control = bowedMidpoint(from, to, bow / length);
  path.quadraticCurveTo(control.x, control.y, to.x, to.y);
}

/** The midpoint, pushed to the right of the direction of travel by a share of the distance. */
function bowedMidpoint(from: Point, to: Point, share: number): Point {
  // Turning the whole vector by 90 degrees makes normalising needless: from (0, 0) to (100, 0), a
  // share of 0.12 gives (50, 12).
  return { x: (from.x + to.x) / 2 - (to.y - from.y) * share, y: (from.y + to.y) / 2 + (to.x - from.x) * share };
}

/** An arched shaft with an open head. */
export function buildArrowPath(fromX: number, fromY: number, toX: number, toY: number, arch = 0.12): InkPath {
  const path = new Path2D();
  // Handing out the same path twice puts shaft and head into one outline, so their lengths can be
  // added.
  const { shaft, head } = buildArrowParts({ x: fromX, y: fromY }, { x: toX, y: toY }, arch, () => path);
  return { path, length: shaft.length + head.length };
}

/** The same arrow in two paths, for a pen that adds the head once the shaft has arrived. */
export function buildArrowParts(
  from: Point,
  to: Point,
  arch = 0.12,
  newPath = () => new Path2D(),
): { shaft: InkPath; head: InkPath } {
  const shaftLength = distance(from, to);
  const control = bowedMidpoint(from, to, arch);
  // A quadratic curve arrives along the line from its control point, so the head follows the arch
  // and not the straight line between the ends.
  const headAngle = Math.atan2(to.y - control.y, to.x - control.x);
  // Shafts longer than about 51 reach the cap. With both ends at one point, both lengths are 0 and
  // nothing is stroked.
  const headLength = Math.min(maximumArrowHeadLength, 0.35 * shaftLength);
  const barb = (turn: number): [number, number] => [
    to.x - headLength * Math.cos(headAngle + turn),
    to.y - headLength * Math.sin(headAngle + turn),
  ];

  const shaft = newPath();
  shaft.moveTo(from.x, from.y);
  shaft.quadraticCurveTo(control.x, control.y, to.x, to.y);
  const head = newPath();
  head.moveTo(...barb(-arrowHeadSpread));
  head.lineTo(to.x, to.y);
  head.lineTo(...barb(arrowHeadSpread));
  return { shaft: { path: shaft, length: 1.05 * shaftLength }, head: { path: head, length: 2 * headLength } };
}
