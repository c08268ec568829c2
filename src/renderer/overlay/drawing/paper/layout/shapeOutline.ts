/*
 * Traces a shape as a polyline for code that needs its edge as points. Rectangles and ellipses
 * scale a shared unit outline by rx and ry, rotate it and move it to the centre, while curves and
 * polygons reuse the points of their geometry.
 */
import type { PaperShape } from '@common/drawing/paperItem';
import type { Point } from '@common/geometry/point';
import { fullTurn } from '@common/numbers';
import { oncePerItem } from './oncePerItem';
import type { GeometryOf } from './paperGeometry';

const ellipseSides = 32;
const unitCircle = Array.from({ length: ellipseSides + 1 }, (_, index) => {
  const angle = (fullTurn * index) / ellipseSides;
  return { x: Math.cos(angle), y: Math.sin(angle) };
});
/**
 * The y values run -1, -1, 1, 1, -1, so the fifth corner repeats the first and closes the square.
 */
const unitSquare = [-1, 1, 1, -1, -1].map((x, corner) => ({ x, y: corner % 4 < 2 ? -1 : 1 }));

/** The line that a shape is drawn with, as straight pieces. A glow has none. */
export const shapeOutline = oncePerItem(traceOutline);

function traceOutline(
  { shape, rx, ry, rotation }: PaperShape,
  { center, points }: Pick<GeometryOf<'shape'>, 'center' | 'points'>,
): Point[] {
  if (shape === 'glow') return [];
  if (shape === 'curve') return points;
  if (shape === 'polygon') return [...points, ...points.slice(0, 1)];
  // Degrees become radians, and the minus makes a positive rotation turn counterclockwise where y
  // grows downward.
  const angle = (-rotation * Math.PI) / 180;
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return (shape === 'rect' ? unitSquare : unitCircle).map(({ x, y }) => ({
    x: center.x + x * rx * cos - y * ry * sin,
    y: center.y + x * rx * sin + y * ry * cos,
  }));
}
