import { clamp } from '../numbers';
import { distance, type Point, type PointInSpaceOf, roundPoint } from './point';

export interface Size {
  width: number;
  height: number;
}

/** `x` and `y` are the top-left corner. */
export interface Rect extends Point, Size {}

export function rectCenter<Shape extends Rect>(rect: Shape): PointInSpaceOf<Shape>;
export function rectCenter(rect: Rect): Point {
  return { x: rect.x + rect.width / 2, y: rect.y + rect.height / 2 };
}

export function rectArea(size: Size): number {
  return size.width * size.height;
}

export function rectAround(center: Point, size: Size): Rect {
  return { x: center.x - size.width / 2, y: center.y - size.height / 2, width: size.width, height: size.height };
}

/** Reaches as far from its centre to each side. */
export function squareAround(center: Point, reach: number): Rect {
  return rectAround(center, { width: 2 * reach, height: 2 * reach });
}

/** Moved no further than it takes to lie in `bounds`. One that is too large keeps its top-left corner inside. */
export function shiftInto<Shape extends Rect>(rect: Shape, bounds: Rect): Shape {
  return {
    ...rect,
    x: Math.max(bounds.x, Math.min(rect.x, bounds.x + bounds.width - rect.width)),
    y: Math.max(bounds.y, Math.min(rect.y, bounds.y + bounds.height - rect.height)),
  };
}

/** Whole-numbered, as near to centred as `bounds` allow, and no larger than they are. */
export function rectAroundWithin<Shape extends Rect>(center: Point, size: Size, bounds: Shape): Shape {
  const width = Math.min(size.width, bounds.width);
  const height = Math.min(size.height, bounds.height);
  return roundRect({
    ...bounds,
    x: clamp(center.x - width / 2, bounds.x, bounds.x + bounds.width - width),
    y: clamp(center.y - height / 2, bounds.y, bounds.y + bounds.height - height),
    width,
    height,
  });
}

/** The right and bottom edges are outside, so that neighbouring rectangles share no point. */
export function containsPoint(rect: Rect, point: Point): boolean {
  return point.x >= rect.x && point.x < rect.x + rect.width && point.y >= rect.y && point.y < rect.y + rect.height;
}

/** Grown on every side; a negative margin shrinks it. */
export function inflateRect<Shape extends Rect>(rect: Shape, marginX: number, marginY = marginX): Shape {
  const { x, y, width, height } = rect;
  return { ...rect, x: x - marginX, y: y - marginY, width: width + 2 * marginX, height: height + 2 * marginY };
}

export function roundRect<Shape extends Rect>(rect: Shape): Shape {
  return { ...roundPoint(rect), width: Math.round(rect.width), height: Math.round(rect.height) };
}

/** What the two have in common, or `null` when they at most touch. */
export function intersectRects(first: Rect, second: Rect): Rect | null {
  const x = Math.max(first.x, second.x);
  const y = Math.max(first.y, second.y);
  const width = Math.min(first.x + first.width, second.x + second.width) - x;
  const height = Math.min(first.y + first.height, second.y + second.height) - y;
  return width > 0 && height > 0 ? { x, y, width, height } : null;
}

export function overlapArea(first: Rect, second: Rect): number {
  const overlap = intersectRects(first, second);
  return overlap ? rectArea(overlap) : 0;
}

/** The smallest rectangle around the points; an empty one at the origin when there are none. */
export function boundsOfPoints(points: readonly Point[]): Rect {
  let { x: left, y: top } = points[0] ?? { x: 0, y: 0 };
  let right = left;
  let bottom = top;
  for (const { x, y } of points) {
    left = Math.min(left, x);
    top = Math.min(top, y);
    right = Math.max(right, x);
    bottom = Math.max(bottom, y);
  }
  return { x: left, y: top, width: right - left, height: bottom - top };
}

export function unionOfRects(rects: readonly Rect[]): Rect {
  return boundsOfPoints([...rects, ...rects.map(({ x, y, width, height }) => ({ x: x + width, y: y + height }))]);
}

/** The nearest point that lies in the rectangle or on its edge. */
export function clampPointToRect<Shape extends Point>(point: Shape, rect: Rect): Shape {
  return {
    ...point,
    x: clamp(point.x, rect.x, rect.x + rect.width),
    y: clamp(point.y, rect.y, rect.y + rect.height),
  };
}

/** 0 for a point inside. */
export function distanceToRect(point: Point, rect: Rect): number {
  return distance(point, clampPointToRect(point, rect));
}

/** Whether they overlap, or lie less than `margin` apart. */
export function rectsOverlap(first: Rect, second: Rect, margin = 0): boolean {
  return (
    first.x < second.x + second.width + margin &&
    second.x < first.x + first.width + margin &&
    first.y < second.y + second.height + margin &&
    second.y < first.y + first.height + margin
  );
}
