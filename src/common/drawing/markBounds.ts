/*
 * Works out the rectangle that a screen mark covers, choosing the rule by the mark's kind. Shapes
 * follow from their own coordinates, typed words from a width per character, and handwriting from
 * its real layout.
 */
import { boundsOfPoints, rectAround } from '../geometry/rect';
import type { DisplayRect } from '../geometry/spaces';
import { layOutHandwriting } from './handwriting';
import type { ScreenMark } from './screenMark';

const characterWidths = { small: 7, normal: 9, large: 13 };

/** The room that a mark takes. Typed words are estimated, since only the page can measure them. */
export function markBounds(mark: ScreenMark): DisplayRect {
  switch (mark.kind) {
    case 'circle':
      return rectAround(mark, { width: 2 * mark.r, height: 2 * mark.r });
    case 'box':
    case 'region':
    case 'highlight':
      return { x: mark.x, y: mark.y, width: mark.w, height: mark.h };
    case 'underline':
      // The mark has no height of its own, so it gets 4 points on either side of its line.
      return { x: mark.x, y: mark.y - 4, width: mark.w, height: 8 };
    case 'arrow':
    case 'line':
      return boundsOfPoints([
        { x: mark.x1, y: mark.y1 },
        { x: mark.x2, y: mark.y2 },
      ]);
    case 'path':
      // A path without points gives an empty rectangle at the origin.
      return boundsOfPoints(mark.points.map(([x, y]) => ({ x, y })));
    case 'pill':
      // A text of 10 characters gives 74 + 26 = 100.
      return rectAround(mark, { width: mark.text.length * 7.4 + 26, height: 28 });
    case 'badge':
      return rectAround(mark, { width: 26, height: 26 });
    case 'text': {
      const centered = rectAround(mark, { width: mark.text.length * characterWidths[mark.size], height: 26 });
      // Only `x` differs, since `mark.y` is the vertical middle in both alignments.
      return mark.align === 'left' ? { ...centered, x: mark.x } : centered;
    }
    case 'write':
      return layOutHandwriting(mark.text, mark.x, mark.y, mark.size, mark.align).box;
  }
}
