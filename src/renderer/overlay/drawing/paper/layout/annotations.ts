import type { PaperDivider, PaperItem } from '@common/drawing/paperItem';
import type { Point } from '@common/geometry/point';
import { boundsOfPoints, inflateRect, type Rect } from '@common/geometry/rect';
import type { PaperGeometry } from './paperGeometry';

const loopMargin = { x: 18, y: 15, cornerShare: 0.12 };

/** For highlights, cross-outs and dividers, once all else is placed; null for other items, and without a target. */
export function annotationGeometry(item: PaperItem, placed: ReadonlyMap<string, PaperGeometry>): PaperGeometry | null {
  if (item.kind === 'divider') {
    const [from, to] = dividerEnds(item);
    return { kind: 'divider', box: boundsOfPoints([from, to]), from, to };
  }
  const target = 'target' in item && placed.get(item.target);
  return target ? { kind: 'mark', box: target.box } : null;
}

export function dividerEnds({ x1, y1, x2, y2 }: PaperDivider): [Point, Point] {
  return [
    { x: x1, y: y1 },
    { x: x2, y: y2 },
  ];
}

/** The bounds of the loop that circles a box. A tall box needs more room, or the loop would cut its corners. */
export function loopBounds(box: Rect): Rect {
  const forCorners = loopMargin.cornerShare * Math.min(box.width, box.height);
  return inflateRect(box, loopMargin.x + forCorners, loopMargin.y + forCorners);
}
