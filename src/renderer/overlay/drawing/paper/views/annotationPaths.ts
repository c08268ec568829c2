/*
 * Works out the strokes of highlights, cross-outs and dividers from a box or a pair of ends.
 * Highlights reach outside their box so as not to cover its content, cross-outs stay a little
 * inside it, and dividers run exactly between their ends.
 */
import type { PaperHighlight } from '@common/drawing/paperItem';
import { inflateRect, type Rect, rectCenter } from '@common/geometry/rect';
import { loopBounds } from '../layout/annotations';
import type { GeometryOf } from '../layout/paperGeometry';
import { handLoopPoints } from '../style/outlines';
import { strokeColor } from '../style/palette';
import { type SketchPath, sketch } from '../style/sketch';

const frame = { x: 10, y: 9, radius: 8 };
const crossInsetShare = 0.06;
const dividerColor = '#cfcfca';

export function highlightPaths(
  style: PaperHighlight['style'],
  box: Rect,
  color: string | undefined,
  seed: number,
): SketchPath[] {
  const pen = { seed, stroke: strokeColor(color ?? 'orange'), strokeWidth: 2.2, roughness: 0.9, isSingleStroke: true };
  const { x, width } = box;
  const bottom = box.y + box.height;
  switch (style) {
    case 'circle': {
      const loop = loopBounds(box);
      return sketch.curve(handLoopPoints(rectCenter(loop), loop.width / 2, loop.height / 2, seed), pen);
    }
    case 'underline':
      // With y pointing down, the middle point lies slightly higher than both ends, which gives
      // the line a shallow arch. For a width of 100 it runs from 6 left of the box to 8 right of
      // it.
      return sketch.curve(
        [
          { x: x - 6, y: bottom + 7 },
          { x: x + width / 2, y: bottom + 4 },
          { x: x + width + 8, y: bottom + 6 },
        ],
        pen,
      );
    case 'box':
      // The frame overrides the shared pen: it is thinner, but drawn with doubled strokes.
      return sketch.roundedRect(inflateRect(box, frame.x, frame.y), frame.radius, {
        ...pen,
        strokeWidth: 2,
        isSingleStroke: false,
      });
  }
}

export function crossOutPaths(box: Rect, seed: number): SketchPath[] {
  // A negative margin shrinks the box. It is measured on the shorter side, so 200 by 100 gives 6,
  // and a long flat box loses little of its length.
  const { x, y, width, height } = inflateRect(box, -crossInsetShare * Math.min(box.width, box.height));
  const pen = { seed, stroke: strokeColor('red'), strokeWidth: 2.4, roughness: 1, isSingleStroke: true };
  // The second diagonal takes the next seed, so that the two do not waver alike.
  return [
    ...sketch.line({ x, y }, { x: x + width, y: y + height }, pen),
    ...sketch.line({ x: x + width, y }, { x, y: y + height }, { ...pen, seed: seed + 1 }),
  ];
}

export function dividerPaths({ from, to }: GeometryOf<'divider'>, seed: number): SketchPath[] {
  return sketch.line(from, to, { seed, stroke: dividerColor, strokeWidth: 1.5, roughness: 1.3 });
}
