/*
 * Checks that the orb's clock neither jumps when the swirl changes speed nor grows without bound.
 */
import { hourMs } from '@common/durations';
import { expect, it } from 'vitest';
import { OrbClock } from './orbClock';

it('swirls on from where it was when an old orb begins to think', () => {
  const clock = new OrbClock();
  clock.advanceTo(hourMs / 2, 0);
  const phaseAtRest = clock.swirlPhase;
  clock.advanceTo(hourMs / 2 + 100, 1);
  // A tenth of a second at full thinking speed: (0.18 + 1.4) × 0.1 = 0.158, whatever the orb's
  // age.
  expect(clock.swirlPhase - phaseAtRest).toBeCloseTo(0.158, 5);
});

it('keeps its numbers small for weeks, without a hitch in the breath or the orbiting sparks', () => {
  const clock = new OrbClock();
  for (let elapsedMs = 0; elapsedMs < 500 * hourMs; elapsedMs += 0.9 * hourMs) {
    clock.advanceTo(elapsedMs, 1);
    // A lap is about 3770 seconds, so the phase peaks near 1.58 × 3770 ≈ 5957.
    expect(Math.max(clock.timeSeconds, clock.swirlPhase)).toBeLessThan(6000);
    for (const rate of [1.25, 3.1]) {
      // Both rates are multiples of 0.05, so a lap holds whole turns of each: 750 and 1860.
      expect(Math.sin(rate * clock.timeSeconds)).toBeCloseTo(Math.sin((rate * elapsedMs) / 1000));
    }
  }
});
