/*
 * Rounds both coordinates for display, so (119.6, 60.2) reads "(120, 60)".
 */
import type { Point } from '@common/geometry/point';

/** "(640, 412)". */
export function formatPoint({ x, y }: Point): string {
  return `(${Math.round(x)}, ${Math.round(y)})`;
}
