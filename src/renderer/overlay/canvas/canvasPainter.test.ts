/*
 * Checks which area the painter clears and how opaque its last stroke is, with real marks on a
 * recording canvas under a fake clock. `frameAfter` moves the clock, empties the call log and
 * paints once, so a result speaks of that frame alone. `toEqual` ignores undefined fields, which
 * is why `{}` stands for a frame that neither cleared nor stroked.
 */
import { RecordingPath, recordingCanvas } from '@dev/testing/fakes/recordingCanvas';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { buildInkStrokes } from '../ink/buildInkStrokes';
import { FirePortalRenderer } from '../portal/firePortalRenderer';
import { CanvasMarks } from './canvasMarks';
import { CanvasPainter } from './canvasPainter';

const wholeCanvas = [0, 0, 1440, 900];
const triangle = [0, 50, 100].map((x) => ({ x, y: x % 100 }));

function startPainting() {
  const { context, calls } = recordingCanvas();
  const painter = new CanvasPainter(context, { width: 1440, height: 900 });
  const marks = new CanvasMarks();
  const frameAfter = (durationMs: number) => {
    vi.advanceTimersByTime(durationMs);
    calls.length = 0;
    const scene = { firePortal: new FirePortalRenderer(), marks, trail: [], isActing: false };
    painter.paint({ ...scene, trailColor: [0, 0, 1] }, performance.now());
    return {
      cleared: calls.find(({ name }) => name === 'clearRect')?.values,
      opacity: calls.findLast(({ name }) => name === 'stroke')?.state.globalAlpha,
    };
  };
  // A new painter clears everything on its first frame. Taking that frame here keeps it out of
  // what the tests measure.
  expect(frameAfter(0).cleared).toEqual(wholeCanvas);
  return { marks, frameAfter };
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('Path2D', RecordingPath);
});
afterEach(() => void vi.useRealTimers());

it('touches only what lies around a ripple, and nothing before or after it', () => {
  const { marks, frameAfter } = startPainting();
  marks.addRipple({ x: 100, y: 200 });
  expect(frameAfter(600)).toEqual({});
  // The ripple starts 650 ms after it was added. At 910 ms it is 260 of its 520 ms old, hence 0.5,
  // and the area reaches 48 to each side of the point.
  expect(frameAfter(310)).toEqual({ cleared: [52, 152, 96, 96], opacity: 0.5 });
  // At exactly 520 ms the ripple is dropped, but the place it had touched is wiped once more.
  expect(frameAfter(260)).toEqual({ cleared: [52, 152, 96, 96] });
  expect(frameAfter(16)).toEqual({});
});

it('keeps a closed lasso until the drawings are cleared, and wipes the canvas once more after it', () => {
  const { marks, frameAfter } = startPainting();
  marks.traceLasso(triangle);
  marks.closeLasso();
  // Has no effect, since only an open lasso can be cancelled.
  marks.cancelLasso();
  expect(frameAfter(5000)).toEqual({ cleared: wholeCanvas, opacity: 1 });
  marks.fadeOutInk();
  // Half of the 450 ms fade.
  expect(frameAfter(225).opacity).toBe(0.5);
  expect(frameAfter(225)).toEqual({ cleared: wholeCanvas });
  expect(frameAfter(16)).toEqual({});
});

it('brings a planned fade forward, and never starts one over', () => {
  const { marks, frameAfter } = startPainting();
  marks.addInk(buildInkStrokes([{ kind: 'path', points: triangle }], -1000), performance.now() + 9000);
  expect(frameAfter(100).opacity).toBe(1);
  marks.fadeOutInk();
  frameAfter(100);
  marks.fadeOutInk();
  // The fade began at the first call, 225 ms ago. Starting over at the second would leave about
  // 0.72.
  expect(frameAfter(125).opacity).toBe(0.5);
});
