import { clamp01, lerp } from '../numbers';

export interface Point {
  x: number;
  y: number;
}

declare const space: unique symbol;

/**
 * A tag that exists only for the compiler. It is optional, so a literal `{ x, y }` belongs to whichever
 * space it is declared in, while a value of one space is refused where another is expected.
 */
export interface InSpace<Name extends string> {
  readonly [space]?: Name;
}

export type PointInSpaceOf<Shape> = Point & Pick<Shape, Extract<keyof Shape, typeof space>>;

export function distance(from: Point, to: Point): number {
  return Math.hypot(to.x - from.x, to.y - from.y);
}

/** A point or a rectangle moved by `dx` and `dy`, in the space that it was in. */
export function translate<Shape extends Point>(shape: Shape, dx: number, dy: number): Shape {
  return { ...shape, x: shape.x + dx, y: shape.y + dy };
}

export function lerpPoint(from: Point, to: Point, share: number): Point {
  return { x: lerp(from.x, to.x, share), y: lerp(from.y, to.y, share) };
}

export function roundPoint<Shape extends Point>(point: Shape): Shape {
  return { ...point, x: Math.round(point.x), y: Math.round(point.y) };
}

export function pathLength(points: readonly Point[]): number {
  return points.reduce((length, point, index) => length + distance(points[index - 1] ?? point, point), 0);
}

/** The point at that share of the path's length. */
export function pointAlongPath(points: readonly Point[], fraction: number): Point {
  let remaining = pathLength(points) * clamp01(fraction);
  let from = points[0] ?? { x: 0, y: 0 };
  for (const to of points.slice(1)) {
    const length = distance(from, to);
    if (length >= remaining) return lerpPoint(from, to, length && remaining / length);
    remaining -= length;
    from = to;
  }
  return from;
}

export function pointFromPair([x, y]: readonly [number, number]): Point {
  return { x, y };
}
