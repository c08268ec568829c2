/*
 * Checks which form `OrbShapeDirector` chooses and how it moves between forms, on a fake clock.
 * `weightsAfter` advances the time and steps just once, which is enough because a morph depends on
 * elapsed time and not on the number of frames.
 */
import { orbShapeHitRadius } from '@renderer/shared/orb/orbShape';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { OrbShapeDirector } from './orbShapeDirector';

const [sphere, cursor, head] = [
  [1, 0, 0],
  [0, 1, 0],
  [0, 0, 1],
].map((weights) => weights.map((weight) => expect.closeTo(weight, 6)));

let director: OrbShapeDirector;

function weightsAfter(durationMs: number) {
  vi.advanceTimersByTime(durationMs);
  director.step(performance.now());
  return director.shapeState?.weights;
}

beforeEach(() => {
  vi.useFakeTimers();
  director = new OrbShapeDirector();
  director.setEnabled(true);
});
afterEach(() => void vi.useRealTimers());

it('overshoots on the way to a form, and does not start again when asked for the same one', () => {
  director.onPointAt();
  weightsAfter(200);
  director.onPointAt();
  // 384 of 600 ms is a progress of 0.64, near the peak of the overshoot. A restart at 200 ms would
  // leave it at only 184 ms.
  expect(weightsAfter(184)?.[1]).toBeCloseTo(1.053, 3);
  expect(weightsAfter(216)).toEqual(cursor);
  expect(director.shapeState?.agitation).toBeCloseTo(0);
});

it('turns back from the middle of a morph without a jump', () => {
  director.onPointAt();
  // Copied, because the morph writes its weights into the same array on every step.
  const halfWay = [...(weightsAfter(100) ?? [])];
  director.onReturnHome();
  expect(weightsAfter(0)).toEqual(halfWay.map((weight) => expect.closeTo(weight, 6)));
});

it('keeps the head through a pause in speech, but not through a long one or a return home', () => {
  director.onSpeakingChange(true);
  director.onSpeakingChange(false);
  expect(weightsAfter(1300)).toEqual(head);
  expect(orbShapeHitRadius(director.shapeState, 28)).toBeCloseTo(44.8);
  director.onSpeakingChange(true);
  expect(weightsAfter(5000)).toEqual(head);
  director.onSpeakingChange(false);
  // The linger ends after 1400 ms and the morph back takes the other 600.
  expect(weightsAfter(2000)).toEqual(sphere);

  director.onSpeakingChange(true);
  weightsAfter(600);
  director.onSpeakingChange(false);
  director.onReturnHome();
  // Coming home skips the linger, so the morph alone fills the 600 ms.
  expect(weightsAfter(600)).toEqual(sphere);
});

it('points before all else, and with shapeshift off ends as the plain sphere', () => {
  director.onPortalChange(true);
  director.onPointAt();
  expect(weightsAfter(600)).toEqual(cursor);
  director.setEnabled(false);
  expect(weightsAfter(599)).toBeDefined();
  expect(weightsAfter(1)).toBeUndefined();
  director.setEnabled(true);
  // The director still remembers the pointing from before it was switched off.
  expect(weightsAfter(600)).toEqual(cursor);
});
