import type { Rect } from '@common/geometry/rect';
import type { CSSProperties } from 'react';

/** Lays an absolutely positioned element over the rectangle. */
export function rectStyle({ x, y, width, height }: Rect): CSSProperties {
  return { left: x, top: y, width, height };
}
