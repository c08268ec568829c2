import { lerp } from '../numbers';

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
