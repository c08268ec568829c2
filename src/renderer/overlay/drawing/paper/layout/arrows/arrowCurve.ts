import { distance, lerpPoint, type Point, translate } from '@common/geometry/point';
import { type Rect, rectCenter } from '@common/geometry/rect';

/** A positive bend bows to the right of the direction of travel, by that share of half the length. */
export interface ArrowCurve {
  start: Point;
  end: Point;
  bend: number;
}

export const curveSteps = 30;
const shortestRay = 1e-6;

/** Of length 1, pointing to the right of the direction of travel. */
export function normalOf({ start, end }: ArrowCurve): Point {
  const length = distance(start, end) || 1;
  return { x: (start.y - end.y) / length, y: (end.x - start.x) / length };
}

export function controlPoint({ start, end, bend }: ArrowCurve): Point {
  return translate(lerpPoint(start, end, 0.5), (start.y - end.y) * bend, (end.x - start.x) * bend);
}

export function pointOnCurve(curve: ArrowCurve, step: number): Point {
  const { start, end, bend } = curve;
  const t = step / curveSteps;
  const [dx, dy] = [end.x - start.x, end.y - start.y];
  // A quadratic curve whose control point stands over its middle is the straight line plus a parabola.
  const bow = 2 * t * (1 - t) * bend;
  return { x: start.x + dx * t - dy * bow, y: start.y + dy * t + dx * bow };
}

export function sampleCurve(curve: ArrowCurve): Point[] {
  const samples: Point[] = [];
  for (let step = 0; step <= curveSteps; step++) samples.push(pointOnCurve(curve, step));
  return samples;
}

/** Where the ray from the box's centre leaves it, or its inscribed ellipse, and `gap` further on. */
export function edgePoint(box: Rect, toward: Point, isRound: boolean, gap: number): Point {
  const center = rectCenter(box);
  const length = distance(center, toward);
  if (length < shortestRay) return center;
  const across = Math.abs(toward.x - center.x) / (box.width / 2 || 1);
  const down = Math.abs(toward.y - center.y) / (box.height / 2 || 1);
  const share = 1 / (isRound ? Math.hypot(across, down) : Math.max(across, down));
  return lerpPoint(center, toward, share + gap / length);
}
