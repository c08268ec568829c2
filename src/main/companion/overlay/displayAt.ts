/*
 * Finds the display nearest to a point or to the cursor, and returns its bounds as a new object.
 */
import { roundPoint } from '@common/geometry/point';
import type { GlobalPoint, GlobalRect } from '@common/geometry/spaces';
import { desktop } from '@platform/desktop';

export function displayBoundsAt(point: GlobalPoint): GlobalRect {
  return { ...desktop().displays.nearestPoint(roundPoint(point)).bounds };
}

export function cursorDisplayBounds(): GlobalRect {
  return displayBoundsAt(desktop().displays.cursorPoint());
}
