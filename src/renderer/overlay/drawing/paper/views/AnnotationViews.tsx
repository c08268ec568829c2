/*
 * Draws the marks laid over or between a card's items: highlights, crossings-out and dividers.
 * Each view takes finished geometry, has sketch turn it into paths with a pen of its own, and
 * hands these to SketchPaths together with the timing. The seed comes from the props, so a new
 * render repeats the same wobble.
 */
import type { PaperHighlight } from '@common/drawing/paperItem';
import { inflateRect, type Rect, rectCenter } from '@common/geometry/rect';
import { loopBounds } from '../layout/annotations';
import type { GeometryOf } from '../layout/paperGeometry';
import { handLoopPoints } from '../style/outlines';
import { strokeColor } from '../style/palette';
import { type SketchPath, sketch } from '../style/sketch';
import { SketchPaths } from './SketchPaths';
import type { ViewProps } from './viewTiming';

const frame = { x: 10, y: 9, radius: 8 };
const crossInsetShare = 0.06;
const dividerColor = '#cfcfca';

export function HighlightView(props: ViewProps<GeometryOf<'mark'>> & Pick<PaperHighlight, 'style'>) {
  const { style, geometry, color, seed, timing } = props;
  return <SketchPaths paths={highlightPaths(style, geometry.box, color, seed)} timing={timing} />;
}

function highlightPaths(
  style: PaperHighlight['style'],
  box: Rect,
  color: string | undefined,
  seed: number,
): SketchPath[] {
  // Shared by the three styles; a highlight without a colour is orange.
  const pen = { seed, stroke: strokeColor(color ?? 'orange'), strokeWidth: 2.2, roughness: 0.9, isSingleStroke: true };
  const { x, width } = box;
  const bottom = box.y + box.height;
  switch (style) {
    case 'circle': {
      const loop = loopBounds(box);
      // The loop takes radii, hence the halves, and its tail drifts up to 6% beyond them.
      return sketch.curve(handLoopPoints(rectCenter(loop), loop.width / 2, loop.height / 2, seed), pen);
    }
    case 'underline':
      // The middle lies higher than both ends, so the line arches slightly. Under a box from 50 to
      // 150 it runs from 44 to 158.
      return sketch.curve(
        [
          { x: x - 6, y: bottom + 7 },
          { x: x + width / 2, y: bottom + 4 },
          { x: x + width + 8, y: bottom + 6 },
        ],
        pen,
      );
    case 'box':
      // The pen is spread first so that the values after it win: the frame is a little thinner and
      // goes around twice.
      return sketch.roundedRect(inflateRect(box, frame.x, frame.y), frame.radius, {
        ...pen,
        strokeWidth: 2,
        isSingleStroke: false,
      });
  }
}

export function CrossOutView({ geometry: { box }, seed, timing }: ViewProps<GeometryOf<'mark'>>) {
  // A negative amount shrinks the box. Measuring by the shorter side keeps the inset equal both
  // ways: a box of 200 by 100 is drawn in by 6.
  const { x, y, width, height } = inflateRect(box, -crossInsetShare * Math.min(box.width, box.height));
  const pen = { seed, stroke: strokeColor('red'), strokeWidth: 2.4, roughness: 1, isSingleStroke: true };
  // The second stroke takes the next seed, so that the two do not wobble alike.
  const paths = [
    ...sketch.line({ x, y }, { x: x + width, y: y + height }, pen),
    ...sketch.line({ x: x + width, y }, { x, y: y + height }, { ...pen, seed: seed + 1 }),
  ];
  return <SketchPaths paths={paths} timing={timing} />;
}

export function DividerView({ geometry: { from, to }, seed, timing }: ViewProps<GeometryOf<'divider'>>) {
  // Without isSingleStroke the line is gone over twice.
  const pen = { seed, stroke: dividerColor, strokeWidth: 1.5, roughness: 1.3 };
  return <SketchPaths paths={sketch.line(from, to, pen)} timing={timing} />;
}
