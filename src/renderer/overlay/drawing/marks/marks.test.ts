/*
 * Checks marks from their stroke schedule to the calls that reach a canvas. The first group builds
 * strokes directly and compares their times, lengths and dashes. The second drives an ink painter
 * with two recording canvases, one visible and one holding finished marks, and reads what each
 * paint drew, restored and asked for next. Both rest on recorded calls, so the expected numbers
 * are geometry and canvas state, not pixels.
 */
import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { ScreenMark } from '@common/drawing/screenMark';
import { containsPoint, inflateRect } from '@common/geometry/rect';
import { RecordingPath, recordingCanvas } from '@dev/testing/fakes/recordingCanvas';
import { planned } from '@dev/testing/samples/drawingItems';
import { drawingInkColor } from '@renderer/shared/orb/orbPalette';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { renderInkStrokes } from '../../ink/renderInkStrokes';
import { InkPainter, inkAreaOf } from './inkPainter';
import { markBox, markPenPath } from './markGeometry';
import { buildMarkStrokes } from './markStrokes';

// Building a pen path constructs a Path2D, so the recording one has to be in place before a test
// asks for strokes.
beforeEach(() => void vi.stubGlobal('Path2D', RecordingPath));

const line: ScreenMark = { kind: 'line', x1: 100, y1: 100, x2: 200, y2: 100 };
const circle: ScreenMark = { kind: 'circle', x: 600, y: 400, r: 200 };
const writing: ScreenMark = { kind: 'write', x: 400, y: 300, text: 'Hi there!', size: 40, align: 'center' };
/**
 * Sides of 30, 40 and 50, so the length is 120 when closed and 70 when open.
 */
const triangle: ScreenMark = {
  kind: 'path',
  points: [
    [0, 0],
    [30, 0],
    [30, 40],
  ],
  closed: true,
};

describe('strokes', () => {
  it.each([line, circle, writing, triangle, { ...line, kind: 'arrow' as const }])(
    'a $kind takes its time, and the pen stays well inside its box',
    (mark) => {
      const strokes = buildMarkStrokes(mark, 1000, 800);
      const endMs = Math.max(...strokes.map(({ startTimeMs, durationMs }) => startTimeMs + durationMs));
      expect(strokes[0]?.startTimeMs).toBe(1000);
      // Accepts an end from about 1800 to 1816: on time, or late by the 16 ms that a last tiny pen
      // stroke may last.
      expect(Math.abs(endMs - 1808)).toBeLessThan(8.1);
      // Collects the points that stray, so a failure shows which they are.
      expect(markPenPath(mark).filter((point) => !containsPoint(inflateRect(markBox(mark), -18), point))).toEqual([]);
    },
  );

  it('counts the closing side of a closed path only', () => {
    const lengths = [true, false].map((closed) => buildMarkStrokes({ ...triangle, closed }, 0, 1)[0]?.length);
    expect(lengths).toEqual([120, 70]);
  });

  it('draws a dashed arrow dash by dash, and its head solid once the shaft is nearly there', () => {
    const dashesAt = (timeMs: number) => {
      const { context, calls } = recordingCanvas();
      renderInkStrokes(context, buildMarkStrokes({ ...line, kind: 'arrow' }, 0, 1000, true), timeMs, 'blue', 1);
      return calls.map(({ state }) => state.dash);
    };
    // At 160 ms only the shaft has begun, and it is stroked twice. Two whole dashes with their
    // gaps come first, then a partial dash of unfixed length and a long gap that hides the rest.
    const begun = [8, 12, 8, 12, expect.any(Number), 210];
    expect(dashesAt(160)).toEqual([begun, begun]);
    // Shaft, head, shaft, head: each pass covers both strokes before the next pass begins.
    expect(dashesAt(1000)).toEqual([[8, 12], [], [8, 12], []]);
  });
});

describe('the ink canvas', () => {
  const marks = [planned.mark('line', line), planned.mark('circle', circle)];
  const reveals = new Map([
    ['line', { startMs: 0, durationMs: 500 }],
    ['circle', { startMs: 2000, durationMs: 500 }],
  ]);

  function setUp(area = { x: 0, y: 0, width: 1000, height: 800 }) {
    const [visible, copy] = [recordingCanvas(), recordingCanvas()];
    // The painter sizes its canvases, so each context needs a canvas object to write to.
    for (const { context } of [visible, copy]) Object.assign(context, { canvas: {} });
    const painter = new InkPainter(visible.context, copy.context, area, 2);
    const update = (items: DrawingItemOf<'mark'>[], fadingSince = new Map<string, number>()) =>
      painter.update(items, { reveals, fadingSince });
    const paint = (now: number) => {
      const nextMs = painter.paint(now);
      // Emptying both recordings makes each paint report its own calls alone.
      const [shown, baked] = [visible.calls.splice(0), copy.calls.splice(0)];
      return {
        nextMs,
        restored: shown.find(({ name }) => name === 'drawImage')?.values.slice(1, 5),
        opacities: shown
          .filter(({ state, name }) => name === 'stroke' && state.lineWidth === 2.6)
          .map(({ state }) => state.globalAlpha),
        bakedMarks: baked.filter(({ name }) => name === 'stroke').length / 2,
      };
    };
    update(marks);
    return { update, paint, canvas: visible.context.canvas };
  }

  it('covers what the marks reach of the display, within its budget of pixels', () => {
    // The area starts 34 before the line's 100, and its right edge, 66 + 634, is cut off at the
    // display's 700.
    expect(inkAreaOf(marks, { width: 700, height: 900 })).toEqual({ x: 66, y: 66, width: 634, height: 570 });
    expect(inkAreaOf([], { width: 700, height: 900 })).toBeNull();
    // At scale 2 this area would need 12000 pixels a side, but the canvas stops at 3000.
    expect(setUp({ x: 0, y: 0, width: 6000, height: 6000 }).canvas).toEqual({ width: 3000, height: 3000 });
  });

  it('shows a mark whole that finished during a long frame, and rests until the next is due', () => {
    const { paint } = setUp();
    // Getting the current time back asks for another frame at once, as the line is still being
    // drawn.
    expect(paint(100)).toMatchObject({ nextMs: 100, opacities: [1], bakedMarks: 0 });
    // The line ended at 500, so it is baked and only its patch is restored: 66, 66, 168 by 68 in
    // units, doubled by the scale. The next paint is due when the circle starts at 2000.
    expect(paint(900)).toEqual({ nextMs: 2000, restored: [132, 132, 336, 136], opacities: [], bakedMarks: 1 });
    expect(paint(2100)).toMatchObject({ nextMs: 2100, opacities: [1], bakedMarks: 0 });
    expect(paint(3000).nextMs).toBe(Number.POSITIVE_INFINITY);
  });

  it('gives a very long line longer dashes, and leaves the glow off marks beyond its budget', () => {
    // Forty sides of about 1000 and a closing side of 800 make a path some 40,800 long.
    const zigzag: ScreenMark = { ...triangle, points: Array.from({ length: 41 }, (_, y) => [1000 * (y % 2), 20 * y]) };
    const zigzags = Array.from({ length: 20 }, (_, index) => planned.mark(`zigzag${index}`, zigzag, true));
    const { context, calls } = recordingCanvas();
    Object.assign(context, { canvas: {} });
    const painter = new InkPainter(context, context, { x: 0, y: 0, width: 1000, height: 800 }, 1);
    const together = new Map(zigzags.map(({ id }) => [id, { startMs: 0, durationMs: 500 }]));
    painter.update(zigzags, { reveals: together, fadingSince: new Map() });
    painter.paint(1000);
    const looks = calls.filter(({ name }) => name === 'stroke').map(({ state }) => state);
    const near = (length: number) => expect.closeTo(length, -1);
    // The dash keeps its 8 to 12 proportion but grows to a period of about 102, some 400 dashes
    // along the path. The last mark's period of 680 leaves about 60. A precision of -1 allows a
    // difference of just under 5.
    expect(looks[0]).toMatchObject({ shadowColor: drawingInkColor, dash: [near(41), near(61)] });
    expect(looks.at(-1)).toMatchObject({ shadowColor: 'transparent', dash: [near(272), near(408)] });
  });

  it('fades one mark beside another, and keeps no trace of it', () => {
    const { paint, update } = setUp();
    paint(3000);
    update(marks, new Map([['line', 4000]]));
    // The line is at half strength 190 ms into its fade. The finished circle is stroked live
    // beside it, at full strength.
    expect(paint(4190).opacities).toEqual([0.5, 1]);
    update(marks.slice(1));
    // With the line gone, the circle alone is baked again and the whole canvas is restored, which
    // clears what the fade left.
    expect(paint(4410)).toMatchObject({ restored: [0, 0, 2000, 1600], bakedMarks: 1 });
  });
});
