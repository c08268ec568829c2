/*
 * Turns one annotation mark into ink strokes, each with a path and its own slice of the mark's
 * time. A switch on the mark's kind picks the path builder, and two small helpers add the timing,
 * one of them the dash as well. Handwriting goes another way: it is laid out as pen strokes, which
 * then share the time by length. Nothing is painted or remembered here, so the same mark and times
 * give the same schedule.
 */
import { layOutHandwriting } from '@common/drawing/handwriting';
import { markBounds } from '@common/drawing/markBounds';
import type { ScreenMark, ScreenMarkOf } from '@common/drawing/screenMark';
import { pointFromPair } from '@common/geometry/point';
import { clamp, sum } from '@common/numbers';
import {
  buildArrowParts,
  buildCirclePath,
  buildHandBoxPath,
  buildPolylinePath,
  buildRoundedRectPath,
  buildUnderlinePath,
  emptyInkPath,
} from '../../ink/inkPaths';
import type { InkPath, InkStroke } from '../../ink/inkStroke';
import { markPenPath } from './markGeometry';
import { buildPenPath } from './penCurve';

const boxCornerRadius = 10;
const underlineShare = 0.8;
const arrowShaftShare = 0.8;
/** The shaft eases out, and has all but arrived by this share of the arrow's time. */
const arrowHeadStart = 0.55;
const shortestPenStrokeMs = 16;
/** Smaller writing takes a finer pen, or its loops would fill with glow. */
const usualWritingSize = 56;
/**
 * Limits for size / 56: size 40 gives a weight of about 0.71, size 28 is held at 0.66 and size 112
 * at 1.7.
 */
const writingWeight = { least: 0.66, most: 1.7 };
const markDash = [8, 12] as const;
const regionCornerRadius = 12;
const regionLook = { dash: [9, 7], fill: 'rgba(127, 216, 255, 0.09)' };

/** The ink that draws a mark in the given time. Word marks have none, and handwriting is never dashed. */
export function buildMarkStrokes(
  mark: ScreenMark,
  startTimeMs: number,
  durationMs: number,
  isDashed = false,
): InkStroke[] {
  // Takes shares of the mark's time, not milliseconds: from 0.55 to 1 of 1000 ms starts 550 ms in
  // and lasts 450 ms.
  const during = (ink: InkPath, from = 0, to = 1): InkStroke => ({
    ...ink,
    startTimeMs: startTimeMs + from * durationMs,
    durationMs: (to - from) * durationMs,
  });
  const line = (ink: InkPath, share = 1): InkStroke => ({
    ...during(ink, 0, share),
    tracedDash: isDashed ? markDash : undefined,
  });

  switch (mark.kind) {
    case 'circle':
      return [line(buildCirclePath(mark.x, mark.y, mark.r))];
    case 'box':
      // Without a radius of its own, a box 24 high gets 8 and one of 30 or more gets 10, so a low
      // box keeps straight sides.
      return [line(buildHandBoxPath(mark.x, mark.y, mark.w, mark.h, mark.r ?? Math.min(boxCornerRadius, mark.h / 3)))];
    case 'underline':
      return [line(buildUnderlinePath(mark.x, mark.y, mark.w), underlineShare)];
    case 'arrow': {
      const { shaft, head } = buildArrowParts({ x: mark.x1, y: mark.y1 }, { x: mark.x2, y: mark.y2 });
      // Over 1000 ms the shaft runs from 0 to 800 and the head from 550 to 1000, so they overlap.
      // The head bypasses the dash and stays solid.
      return [line(shaft, arrowShaftShare), during(head, arrowHeadStart)];
    }
    case 'line':
    case 'path':
      return [line(buildPolylinePath(markPenPath(mark)))];
    case 'region':
      return [{ ...during(buildRoundedRectPath(markBounds(mark), regionCornerRadius)), ...regionLook }];
    case 'highlight':
      // The path is empty because a highlight shows as a band over its bounds.
      return [{ ...during(emptyInkPath()), band: markBounds(mark) }];
    case 'write':
      return handwritingStrokes(mark, startTimeMs, durationMs);
    case 'pill':
    case 'badge':
    case 'text':
      return [];
  }
}

/** One pen stroke after another, at one even pace along the ink. */
function handwritingStrokes(
  { text, x, y, size, align }: ScreenMarkOf<'write'>,
  startTimeMs: number,
  durationMs: number,
): InkStroke[] {
  const { strokes } = layOutHandwriting(text, x, y, size, align);
  const paths = strokes.map((stroke) => buildPenPath(stroke.map(pointFromPair), size));
  const weight = clamp(size / usualWritingSize, writingWeight.least, writingWeight.most);
  // The fallback to 1 avoids dividing by zero when the text yields no ink.
  const msPerPoint = durationMs / (sum(paths.map(({ length }) => length)) || 1);
  let cursorMs = startTimeMs;
  return paths.map((path) => {
    const shareMs = path.length * msPerPoint;
    // A dot may have almost no length, so it still gets 16 ms. The cursor moves on by the true
    // share only, so the last stroke can overrun the mark's time by up to 16 ms.
    const timing = { startTimeMs: cursorMs, durationMs: Math.max(shortestPenStrokeMs, shareMs) };
    cursorMs += shareMs;
    return { ...path, ...timing, weight, easing: 'inOut' };
  });
}
