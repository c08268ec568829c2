/*
 * Checks `OrbMotion` on a fake clock: flights, their trail, drags and pen following. `runFrames`
 * moves the clock and steps the motion with the same time, as flights are timed by
 * `performance.now()` while the drag spring advances once per step.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { OrbMotion } from './orbMotion';

function runFrames(motion: OrbMotion, count: number, frameMs = 10): void {
  for (let frame = 0; frame < count; frame++) {
    vi.advanceTimersByTime(frameMs);
    motion.step(performance.now());
  }
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('a flight', () => {
  it.each([
    { to: 100, durationMs: 520, sag: 6.6 },
    { to: 1100, durationMs: 1000, sag: 36 },
    { to: -1100, durationMs: 1000, sag: -84 },
    { to: 3000, durationMs: 1150, sag: 36 },
  ])('over $to points takes $durationMs ms and passes $sag off the straight line', ({ to, durationMs, sag }) => {
    const motion = new OrbMotion({ x: 0, y: 0 });
    const onArrive = vi.fn();
    motion.flyTo({ x: to, y: 0 }, { onArrive });
    runFrames(motion, 1, durationMs / 2);
    expect(motion.position.y).toBeCloseTo(sag);
    expect(motion.flightScale).toBeCloseTo(0.82);
    expect(onArrive).not.toHaveBeenCalled();

    runFrames(motion, 2, durationMs / 2);
    expect(motion.position).toEqual({ x: to, y: 0 });
    expect(onArrive).toHaveBeenCalledOnce();
  });

  it('never arrives once replaced, and arrives at once when there is nowhere to go', () => {
    const motion = new OrbMotion({ x: 0, y: 0 });
    const [replaced, immediate] = [vi.fn(), vi.fn()];
    motion.flyTo({ x: 500, y: 0 }, { onArrive: replaced });
    // About 1.4 points away, under the 2 point minimum, so the callback runs inside `flyTo` and
    // the orb stays where it is.
    motion.flyTo({ x: 1, y: 1 }, { onArrive: immediate });
    expect(immediate).toHaveBeenCalledOnce();
    runFrames(motion, 200);
    expect(replaced).not.toHaveBeenCalled();
    expect(motion.position).toEqual({ x: 0, y: 0 });
  });

  it('leaves a bounded trail that drains after arrival', () => {
    const motion = new OrbMotion({ x: 0, y: 0 });
    motion.flyTo({ x: 500, y: 0 });
    // The 500 point flight takes the minimum 520 ms, so frame 52 is the arrival. Each of the 26
    // frames after it removes one trail point.
    runFrames(motion, 52);
    expect(motion.trail).toHaveLength(26);
    runFrames(motion, 26);
    expect(motion.trail).toEqual([]);
  });
});

it('obeys only the hand that holds it, then settles exactly on the drop point', () => {
  const motion = new OrbMotion({ x: 0, y: 0 });
  motion.beginDrag();
  motion.dragTo({ x: 200, y: 100 });
  // The next three calls must all be ignored while the orb is held.
  motion.flyTo({ x: 900, y: 900 });
  motion.jumpTo({ x: 900, y: 900 });
  motion.guideTo({ x: 900, y: 900 });
  runFrames(motion, 100);
  expect(motion.position.x).toBeCloseTo(200);
  expect(motion.flightScale).toBeCloseTo(1.08);

  motion.endDrag({ x: 240, y: 100 });
  runFrames(motion, 100);
  expect(motion.position).toEqual({ x: 240, y: 100 });
  expect(motion.isBeingDragged).toBe(false);
});

it('follows a pen by at most 50 ms after a stalled frame', () => {
  const motion = new OrbMotion({ x: 0, y: 0 });
  // Gives the motion an earlier frame time; without one the next step would count as 0 ms and not
  // move the orb.
  runFrames(motion, 1);
  motion.guideTo({ x: 100, y: 0 });
  runFrames(motion, 1, 5000);
  // The 5000 ms gap counts as 50, which covers about 59.7 of the 100 points.
  expect(motion.position.x).toBeCloseTo(100 * (1 - Math.exp(-50 / 55)));
});
