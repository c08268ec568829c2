/*
 * Finds how far a rectangle must shift to clear an obstacle, trying one move in each of the four
 * directions. Moves that would leave the display are dropped before the shortest is taken.
 */
import type { Point } from '@common/geometry/point';
import { rectsOverlap, type Size } from '@common/geometry/rect';
import type { DisplayRect } from '@common/geometry/spaces';

const triggerMargin = 6;
const clearance = 10;
const displayInset = 4;

/** The shortest shift off the first obstacle that the bounds meet; null when they meet none or cannot leave it. */
export function stepAside(bounds: DisplayRect, obstacles: DisplayRect[], display: Size): Point | null {
  const hit = obstacles.find((obstacle) => rectsOverlap(bounds, obstacle, triggerMargin));
  if (!hit) return null;

  const right = bounds.x + bounds.width;
  const bottom = bounds.y + bounds.height;
  const staysOnDisplay = ({ x, y }: Point) =>
    bounds.x + x >= displayInset &&
    bounds.y + y >= displayInset &&
    right + x <= display.width - displayInset &&
    bottom + y <= display.height - displayInset;
  // With `bounds` at x 140 and 30 wide, and `hit` at x 100 and 50 wide, moving left takes -80 and
  // moving right 20, so right wins if both stay on the display.
  const [shortest] = [
    { x: hit.x - clearance - right, y: 0 },
    { x: hit.x + hit.width + clearance - bounds.x, y: 0 },
    { x: 0, y: hit.y - clearance - bottom },
    { x: 0, y: hit.y + hit.height + clearance - bounds.y },
  ]
    .filter(staysOnDisplay)
    .sort((first, second) => Math.hypot(first.x, first.y) - Math.hypot(second.x, second.y));
  return shortest ?? null;
}
