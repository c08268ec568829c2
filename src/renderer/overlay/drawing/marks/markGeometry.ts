import { layOutHandwriting } from '@common/drawing/handwriting';
import { markBounds } from '@common/drawing/markBounds';
import type { ScreenMark } from '@common/drawing/screenMark';
import { pointFromPair } from '@common/geometry/point';
import { inflateRect, rectAround } from '@common/geometry/rect';
import type { DisplayPoint, DisplayRect } from '@common/geometry/spaces';

/** Room for the glow. */
const inkMargin = 26;
const circleRouteSteps = 20;
const arrowBow = 0.08;

/** Shown as page elements; every other mark is ink. */
export function isWordMark({ kind }: ScreenMark): boolean {
  return kind === 'pill' || kind === 'badge' || kind === 'text';
}

/** The route that the pen takes while the mark draws. */
export function markPenPath(mark: ScreenMark): DisplayPoint[] {
  return routeOf(mark).map(pointFromPair);
}

function routeOf(mark: ScreenMark): (readonly [number, number])[] {
  switch (mark.kind) {
    case 'circle':
      return Array.from({ length: circleRouteSteps + 1 }, (_, step) => {
        const angle = (-0.75 + (2.1 * step) / circleRouteSteps) * Math.PI;
        return [mark.x + Math.cos(angle) * mark.r * 1.08, mark.y + Math.sin(angle) * mark.r * 0.94];
      });
    case 'box':
    case 'region': {
      const { x, y, w, h } = mark;
      return [
        [x, y],
        [x + w, y],
        [x + w, y + h],
        [x, y + h],
        [x, y],
      ];
    }
    case 'highlight':
      return [mark.x, mark.x + mark.w].map((x) => [x, mark.y + mark.h / 2]);
    case 'underline':
      return [mark.x, mark.x + mark.w].map((x) => [x, mark.y]);
    case 'arrow':
    case 'line':
      return [
        [mark.x1, mark.y1],
        [mark.x2, mark.y2],
      ];
    case 'path':
      return mark.closed ? [...mark.points, ...mark.points.slice(0, 1)] : mark.points;
    case 'write':
      return layOutHandwriting(mark.text, mark.x, mark.y, mark.size, mark.align).strokes.flat();
    case 'pill':
    case 'badge':
    case 'text':
      return [[mark.x, mark.y]];
  }
}

/** All that a mark's ink and its glow can cover. */
export function markBox(mark: ScreenMark): DisplayRect {
  return inflateRect(inkExtent(mark), inkMargin);
}

/** A hand strays from the shape that it means, so some kinds reach further than their bounds. */
function inkExtent(mark: ScreenMark): DisplayRect {
  switch (mark.kind) {
    case 'circle':
      return rectAround(mark, { width: 2.3 * mark.r, height: 2.1 * mark.r });
    case 'underline':
      return { x: mark.x, y: mark.y - 4, width: mark.w, height: 10 };
    case 'arrow':
    case 'line':
      return inflateRect(markBounds(mark), arrowBow * Math.hypot(mark.x2 - mark.x1, mark.y2 - mark.y1));
    default:
      return markBounds(mark);
  }
}
