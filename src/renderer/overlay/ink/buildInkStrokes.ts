/*
 * Turns plain shape descriptions into timed ink strokes that `renderInkStrokes` can paint. The
 * geometry and length estimates come from the path builders, to which this code adds a duration, a
 * start time and, for labels, the text. Shapes start at a fixed rhythm set by their place in the
 * list, while the gesture loop is a single stroke with its own timing and easing.
 */
import type { Point } from '@common/geometry/point';
import { fullTurn } from '@common/numbers';
import {
  buildArrowPath,
  buildCirclePath,
  buildPolylinePath,
  buildRoundedRectPath,
  buildUnderlinePath,
  emptyInkPath,
  traceCurve,
} from './inkPaths';
import type { InkStroke } from './inkStroke';

type InkShape =
  | { kind: 'circle'; x: number; y: number; radius: number }
  | { kind: 'box'; x: number; y: number; width: number; height: number }
  | { kind: 'arrow'; fromX: number; fromY: number; toX: number; toY: number }
  | { kind: 'underline'; x: number; y: number; width: number }
  | { kind: 'path'; points: readonly Point[] }
  | { kind: 'label'; x: number; y: number; text: string };

const strokeDrawDurationMs = 520;
const delayBetweenStrokesMs = 140;
const underlineDurationMs = 0.8 * strokeDrawDurationMs;
const labelDurationMs = 360;
const labelFont = '600 15px system-ui, sans-serif';
const boxCornerRadius = 10;
const segmentsPerLoop = 56;

/** One stroke for each shape, drawn one after the other. */
export function buildInkStrokes(shapes: readonly InkShape[], firstStartTimeMs: number): InkStroke[] {
  // The rhythm is 520 + 140 = 660 ms whatever the shape's own duration, so a first start of 50 is
  // followed by 710 and 1370. A label, done after 360, is simply followed by a longer pause.
  return shapes.map((shape, index) => ({
    ...strokeOf(shape),
    startTimeMs: firstStartTimeMs + index * (strokeDrawDurationMs + delayBetweenStrokesMs),
  }));
}

function strokeOf(shape: InkShape): Omit<InkStroke, 'startTimeMs'> {
  const durationMs = strokeDrawDurationMs;
  switch (shape.kind) {
    case 'circle':
      return { ...buildCirclePath(shape.x, shape.y, shape.radius), durationMs };
    case 'box':
      return { ...buildRoundedRectPath(shape, boxCornerRadius), durationMs };
    case 'arrow':
      return { ...buildArrowPath(shape.fromX, shape.fromY, shape.toX, shape.toY), durationMs };
    case 'underline':
      return { ...buildUnderlinePath(shape.x, shape.y, shape.width), durationMs: underlineDurationMs };
    case 'path':
      return { ...buildPolylinePath(shape.points), durationMs };
    case 'label': {
      const { x, y, text } = shape;
      // The path's length of 0 makes the renderer skip the line passes, so only the text is
      // painted, fading in.
      return { ...emptyInkPath(), text: { x, y, text, font: labelFont, align: 'left' }, durationMs: labelDurationMs };
    }
  }
}

/** Overlapping loops that drift and widen, like a hand circling a spot. */
export function buildGestureLoopStroke(
  center: Point,
  radius: number,
  startTimeMs: number,
  { loops = 2.6, durationMs = 1900 } = {},
): InkStroke {
  // The default 2.6 loops give 145.6, rounded to 146 segments, as the point count must be whole.
  const line = traceCurve(Math.round(loops * segmentsPerLoop), (progress) => {
    // Canvas y grows downwards, so the negative angle runs anticlockwise on screen.
    const angle = -fullTurn * loops * progress;
    // Grows from 0.92 of the radius to about 1.07, so that successive loops don't retrace each
    // other.
    const loopRadius = radius * (0.92 + 0.14 * progress + 0.03 * Math.sin(9 * progress));
    return {
      x: center.x + 22 * progress + Math.cos(angle) * loopRadius * 1.05,
      y: center.y - 8 * progress + Math.sin(angle) * loopRadius * 0.95,
    };
  });
  return { ...line, startTimeMs, durationMs, easing: 'inOut' };
}
