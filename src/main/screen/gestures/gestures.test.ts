/*
 * Drives the lasso and the portal gesture with a pointer that follows a mathematical path on a
 * fake clock, so that sample counts and timings come out exact. Each path is a function of
 * seconds; it is played in steps of 16 ms, the sampling interval, so a running tracker reads each
 * position once. The expected numbers follow from the thresholds in the gesture code and change
 * with them.
 */
import type { Point } from '@common/geometry/point';
import { type FakeDesktop, fakeDisplay, installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { installFakeMac } from '@dev/testing/fakes/fakeMac';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { captureLassoCrop } from './lassoCrop';
import { LassoTracker } from './lassoTracker';
import { PortalGestureDetector } from './portalGestureDetector';

const main = fakeDisplay(1, { x: 0, y: 0, width: 1440, height: 900 });
const left = fakeDisplay(2, { x: -800, y: 0, width: 800, height: 600 });
let fake: FakeDesktop;

beforeEach(() => {
  vi.useFakeTimers();
  fake = installFakeDesktop({ displays: [main, left] });
});
afterEach(() => vi.useRealTimers());

type Path = (seconds: number) => Point;

function draw(path: Path, durationMs: number): void {
  for (let elapsedMs = 0; elapsedMs < durationMs; elapsedMs += 16) {
    Object.assign(fake.pointer, path(elapsedMs / 1000));
    vi.advanceTimersByTime(16);
  }
}

/**
 * Centred on x 0, the seam between the two displays, and begun at x = radius, which lies on the
 * main one. Half of the circle then crosses to the left display.
 */
function circle(radius: number, turnsPerSecond: number, flattening = 1): Path {
  return (seconds) => {
    const angle = 2 * Math.PI * turnsPerSecond * seconds;
    return { x: radius * Math.cos(angle), y: 300 + flattening * radius * Math.sin(angle) };
  };
}

describe('the lasso', () => {
  function track(path: Path, durationMs: number) {
    const tracker = new LassoTracker();
    const trail = vi.fn();
    tracker.on('trail', trail).start();
    draw(path, durationMs);
    return { lasso: tracker.stop(), trailCount: trail.mock.calls.length };
  }

  it('is the box around a circle, on the display where it began', () => {
    const { lasso, trailCount } = track(circle(30, 1), 750);
    expect(lasso).toMatchObject({ displayBounds: main.bounds, bounds: { width: expect.closeTo(60, 0) } });
    // Each of the 47 samples moves about 3 points, so the path passes 80 at the 28th and the first
    // trail goes out. The 33 ms limit then lets through every third sample: 31, 34, 37, 40, 43 and
    // 46.
    expect(trailCount).toBe(7);
    expect(vi.getTimerCount()).toBe(0);
  });

  it('is neither a trembling hand nor a flick', () => {
    // The tremble is 1.4 points across, under the minimum move of 1.5, so one point is kept. The
    // flick is long enough for trails, but its box has no height.
    expect(track(circle(0.7, 20), 3000)).toEqual({ lasso: null, trailCount: 0 });
    expect(track((seconds) => ({ x: 500 * seconds, y: 0 }), 250)).toEqual({ lasso: null, trailCount: 2 });
  });

  it('is cropped with a margin, scaled down when large, and can go without its picture', async () => {
    const { processes } = installFakeMac();
    expect(await captureLassoCrop({ x: 100, y: 100, width: 60, height: 60 })).toMatchObject({
      width: 168,
      height: 168,
    });
    expect(processes.run.mock.lastCall?.[1]).toContain('88,88,84,84');
    // With the margin this is 1000 by 100, captured at twice that, and 2000 by 200 is scaled to a
    // long edge of 1200.
    expect(await captureLassoCrop({ x: 0, y: 0, width: 976, height: 76 })).toMatchObject({ width: 1200, height: 120 });
    processes.run.mockRejectedValue(new Error('timed out'));
    expect(await captureLassoCrop(main.bounds)).toBeNull();
  });
});

describe('the portal gesture', () => {
  function watch() {
    const detector = new PortalGestureDetector();
    const phases: string[] = [];
    for (const phase of ['charging', 'chargingCancelled', 'summoned'] as const) {
      detector.on(phase, () => phases.at(-1) !== phase && phases.push(phase));
    }
    detector.start();
    return { detector, phases };
  }

  it.each([2, -2])('summons at %i turns a second, and then rests', (turnsPerSecond) => {
    const { detector, phases } = watch();
    const summoned = vi.fn();
    detector.on('summoned', summoned);
    // The 1.75 turns are complete after about 0.9 seconds, and the rest of 1.5 seconds outlasts
    // the drawing, so there is one summons and not two.
    draw(circle(100, turnsPerSecond), 2300);
    expect(phases.slice(-2)).toEqual(['charging', 'summoned']);
    expect(summoned.mock.calls).toMatchObject([[{ radius: expect.closeTo(100, -1) }]]);
  });

  // The slow circles make 1.44 turns in the 1.8 second window, short of 1.75. The next two miss
  // the radius limits of 30 and 520, and the ellipse's radii spread by about 0.45 of their mean,
  // where 0.34 is allowed.
  it.each<[string, Path]>([
    ['slow circles', circle(100, 0.8)],
    ['tiny circles', circle(20, 2)],
    ['huge circles', circle(600, 2)],
    ['a flat ellipse', circle(200, 2, 0.1)],
    ['a zigzag', (seconds) => ({ x: 200 * seconds, y: 80 * Math.sin(30 * seconds) })],
  ])('is not %s', (_, path) => {
    const { phases } = watch();
    draw(path, 5000);
    expect(phases).not.toContain('summoned');
  });

  it('is cancelled by a pause and by a button, and not drawn by a drag', () => {
    const { phases } = watch();
    draw(circle(100, 2), 600);
    // 600 ms is 1.2 turns, enough to charge but not to summon; 300 ms at rest then exceeds the 260
    // allowed.
    vi.advanceTimersByTime(300);
    expect(phases.splice(0).slice(-2)).toEqual(['charging', 'chargingCancelled']);

    draw(circle(100, 2), 600);
    const flags = { ctrlKey: false, altKey: false, shiftKey: false, metaKey: false };
    // No mouseup follows, so the button counts as held through the next 2000 ms of circles.
    fake.inputHook.events.emit('mousedown', { button: 'left', clicks: 1, ...flags });
    draw(circle(100, 2), 2000);
    expect(phases.slice(-2)).toEqual(['charging', 'chargingCancelled']);
  });
});
