import { distance, lerpPoint, type Point } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';
import { clamp01 } from '@common/numbers';

/** The point of the line that is nearest to `point`; that point itself when there is no line. */
export function nearestOnLine(line: readonly Point[], point: Point): Point {
  let nearest = line[0] ?? point;
  let from = nearest;
  let leastGap = Infinity;
  for (const to of line) {
    const [dx, dy] = [to.x - from.x, to.y - from.y];
    const share = ((point.x - from.x) * dx + (point.y - from.y) * dy) / (dx * dx + dy * dy || 1);
    const foot = lerpPoint(from, to, clamp01(share));
    const gap = distance(foot, point);
    if (gap < leastGap) [nearest, leastGap] = [foot, gap];
    from = to;
  }
  return nearest;
}

export function lineCrosses(line: readonly Point[], box: Rect): boolean {
  return line.some((to, index) => pieceCrosses(line[index - 1] ?? to, to, box));
}

/** They are apart exactly when a gap shows across, down, or at right angles to the piece. */
function pieceCrosses(from: Point, to: Point, { x, y, width, height }: Rect): boolean {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const apartX = from.x + dx / 2 - (x + width / 2);
  const apartY = from.y + dy / 2 - (y + height / 2);
  return (
    2 * Math.abs(apartX) <= width + Math.abs(dx) &&
    2 * Math.abs(apartY) <= height + Math.abs(dy) &&
    2 * Math.abs(apartX * dy - apartY * dx) <= width * Math.abs(dy) + height * Math.abs(dx)
  );
}
