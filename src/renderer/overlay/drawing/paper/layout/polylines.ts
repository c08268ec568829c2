import { lerpPoint, type Point } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';
import { clamp01 } from '@common/numbers';

/** The point of the line that is nearest to `point`; that point itself when there is no line. */
export function nearestOnLine(line: readonly Point[], point: Point): Point {
  let nearest = point;
  let leastSquare = Infinity;
  let from = line[0] ?? point;
  for (const to of line) {
    const [dx, dy] = [to.x - from.x, to.y - from.y];
    const share = clamp01(((point.x - from.x) * dx + (point.y - from.y) * dy) / (dx * dx + dy * dy || 1));
    const square = (from.x + share * dx - point.x) ** 2 + (from.y + share * dy - point.y) ** 2;
    if (square < leastSquare) {
      nearest = lerpPoint(from, to, share);
      leastSquare = square;
    }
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
