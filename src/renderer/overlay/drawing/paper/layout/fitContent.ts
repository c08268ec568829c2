import type { Point } from '@common/geometry/point';
import { type Rect, unionOfRects } from '@common/geometry/rect';
import { clamp } from '@common/numbers';

/** A point of the items' geometry is drawn at `x + px * scale`, `y + py * scale`. */
export interface ContentFit extends Point {
  scale: number;
}

const margins = { side: 22, underTitle: 4, bottom: 16, grownBottom: 20 };
const asItIs: ContentFit = { x: 0, y: 0, scale: 1 };

/**
 * Content that reaches out of the card is moved back as little as possible, and shrunk only if it must be.
 * Where it only runs past the bottom, the card grows instead, as far as `maximumHeight`.
 */
export function fitContent(
  extents: Rect[],
  [width, height]: readonly [number, number],
  titleBottom: number,
  maximumHeight: number,
): { content: ContentFit; neededHeight: number } {
  if (extents.length === 0) return { content: asItIs, neededHeight: height };
  const bounds = unionOfRects(extents);
  const [left, top, right] = [margins.side, titleBottom + margins.underTitle, width - margins.side];
  const fitsSideways = bounds.x >= left && bounds.y >= top && bounds.x + bounds.width <= right;
  const wantedHeight = Math.ceil(bounds.y + bounds.height + margins.grownBottom);
  const neededHeight = fitsSideways ? clamp(wantedHeight, height, maximumHeight) : height;

  const bottom = neededHeight - margins.bottom;
  const scale = Math.min(1, (right - left) / Math.max(1, bounds.width), (bottom - top) / Math.max(1, bounds.height));
  const x = clamp(bounds.x, left, right - bounds.width * scale) - bounds.x * scale;
  const y = clamp(bounds.y, top, bottom - bounds.height * scale) - bounds.y * scale;
  return { content: { x, y, scale }, neededHeight };
}
