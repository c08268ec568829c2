/*
 * Ranks the displays by a score and hands out the best one, so that each lookup is only a scoring
 * rule.
 */
import type { Point } from '@common/geometry/point';
import { containsPoint, distanceToRect, overlapArea } from '@common/geometry/rect';
import type { Display, Displays } from '../api/displays';

/** Answers the questions of geometry over a plain list of displays, the first of which is the primary one. */
export function displayLayout(list: () => Display[]): Omit<Displays, 'cursorPoint' | 'capture' | 'screenSourceIds'> {
  const all = () => structuredClone(list());
  const best = (score: (display: Display) => number) => {
    // The sort is stable, so equal scores leave the earlier display in front; that is how the
    // constant score of `primary` yields the first.
    const [display] = all().toSorted((first, second) => score(second) - score(first));
    if (!display) throw new Error('There is no display.');
    return display;
  };
  const nearestPoint = (point: Point) =>
    best(({ bounds }) => (containsPoint(bounds, point) ? 1 : -distanceToRect(point, bounds)));
  return {
    all,
    primary: () => best(() => 0),
    nearestPoint,
    // Without any overlap the area is 0, and the nearest display wins.
    matching: (rect) => best(({ bounds }) => overlapArea(bounds, rect) || -distanceToRect(rect, bounds)),
    pointToPhysical: (point) => point,
    physicalToPoint: (point) => point,
    physicalToPointRect: (rect) => rect,
  };
}
