/*
 * Checks the numbers that reach the canvas and the geometry that the builders return. A recording
 * canvas and a recording `Path2D` stand in for the real ones, so drawing calls, canvas state and
 * path commands can be compared as data. The painting tests share one helper that renders a single
 * stroke at a chosen moment.
 */
import { RecordingPath, recordingCanvas } from '@dev/testing/fakes/recordingCanvas';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { buildInkStrokes } from './buildInkStrokes';
import { buildArrowPath, buildHandBoxPath, emptyInkPath } from './inkPaths';
import type { InkStroke } from './inkStroke';
import { renderInkStrokes } from './renderInkStrokes';

// Has to run before any builder is called, since each of them creates its path with `new
// Path2D()`.
beforeEach(() => void vi.stubGlobal('Path2D', RecordingPath));

function paint(stroke: Partial<InkStroke>, frameTimeMs: number, opacity = 1) {
  const { context, calls } = recordingCanvas();
  // With these times, frame 1200 is half way, where the ease-out gives 1 - 0.5³ = 0.875. The
  // expected values below rest on that.
  const timed = { ...emptyInkPath(), startTimeMs: 1000, durationMs: 400, ...stroke };
  renderInkStrokes(context, [timed], frameTimeMs, '#7FD8FF', opacity);
  return calls;
}

describe('painting', () => {
  it('draws a line along its length, and whole at the end whatever the estimate', () => {
    // A stroke is skipped at its exact start time, not just before it.
    expect(paint({ length: 80 }, 1000)).toEqual([]);
    // The offset is 80 × 0.125 = 10, the part still hidden. The glow's alpha is 0.45 × 0.5, while
    // the core takes the full opacity of 0.5.
    expect(paint({ length: 80 }, 1200, 0.5)).toMatchObject([
      { name: 'stroke', state: { lineWidth: 7, globalAlpha: 0.225, dash: [80, 80], lineDashOffset: 10 } },
      { name: 'stroke', state: { lineWidth: 2.6, globalAlpha: 0.5, strokeStyle: '#E8F8FF' } },
    ]);
    // Both passes must leave the dash unset, or an underestimated length would cut the line's end.
    expect(paint({ length: 80 }, Number.POSITIVE_INFINITY).map(({ state }) => state.dash)).toEqual([[], []]);
  });

  it('fades in what cannot be drawn along', () => {
    expect(paint({ length: 80, dash: [6, 4] }, 1200).at(-1)?.state).toMatchObject({ globalAlpha: 0.875, dash: [6, 4] });
    // Exactly one call is expected: the empty path's length of 0 rules out both line passes.
    expect(paint({ fill: 'red' }, 1200)).toMatchObject([{ name: 'fill', state: { globalAlpha: 0.875 } }]);
  });

  it('grows a band from its left edge', () => {
    const [bar] = paint({ band: { x: 5, y: 6, width: 200, height: 12 } }, 1200);
    // The width is 200 × 0.875 = 175, and the corner radius a third of the height, 4.
    expect(bar).toMatchObject({ name: 'roundRect', values: [5, 6, 175, 12, 4] });
  });
});

describe('building', () => {
  it('gives every shape a slot of the same length', () => {
    const label = { kind: 'label', x: 0, y: 0, text: 'here' } as const;
    // The second start is 50 + 660, though the label itself lasts only 360.
    expect(buildInkStrokes([label, { kind: 'underline', x: 0, y: 0, width: 100 }], 50)).toMatchObject([
      { startTimeMs: 50, durationMs: 360, length: 0 },
      { startTimeMs: 710, durationMs: 416, length: 102 },
    ]);
  });

  it('wobbles a box the same way each time, and clamps its corners', () => {
    // Half the height is 20, so a radius of 99 is clamped to 20, and the default seed depends on
    // position alone.
    expect(buildHandBoxPath(10, 20, 200, 40, 99)).toEqual(buildHandBoxPath(10, 20, 200, 40, 20));
    expect(buildHandBoxPath(10, 20, 200, 40, 8, 1)).not.toEqual(buildHandBoxPath(10, 20, 200, 40, 8, 2));
    expect(buildHandBoxPath(10, 20, 200, 40, 0).path).not.toMatchObject({
      commands: expect.arrayContaining([expect.arrayContaining(['arc'])]),
    });
  });

  // The head is 35% of the shaft, 14 for 40, until the cap of 18 takes over.
  it.each([
    { shaft: 40, head: 14 },
    { shaft: 300, head: 18 },
  ])('gives an arrow of $shaft points a head of $head', ({ shaft, head }) => {
    expect(buildArrowPath(0, 0, shaft, 0).length).toBeCloseTo(1.05 * shaft + 2 * head);
  });
});
