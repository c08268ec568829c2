/*
 * Drives the portal's fire without a canvas, by setting phases, stepping time and examining the
 * sparks. Since sparks are random, the tests rest on exact counts, bounds and signs instead of
 * positions.
 */
import { sum } from '@common/numbers';
import { expect, it } from 'vitest';
import { FirePortalRenderer } from './firePortalRenderer';

const ring = { centerX: 500, centerY: 400, radius: 120 };
const center = { x: ring.centerX, y: ring.centerY };

function burn(fire: FirePortalRenderer, seconds: number, framesPerSecond = 60): void {
  for (let frame = 0; frame < seconds * framesPerSecond; frame++) fire.update(1 / framesPerSecond);
}

// No time passes between the calls, so no spark dies and the counts add up: 420 on ignition, then
// 260 on collapse makes 680. A burst spark lives at most 1.1 seconds, so 1.2 seconds clears them.
it('bursts once as it opens and once as it closes, however often it is told, then burns out', () => {
  const fire = new FirePortalRenderer();
  for (const phase of ['opening', 'opening', 'open'] as const) fire.setPortal({ ...ring, phase });
  expect(fire.sparks).toHaveLength(420);
  for (const phase of ['closing', 'closing'] as const) fire.setPortal({ ...ring, phase });
  expect(fire.sparks).toHaveLength(680);

  fire.setPortal(null);
  expect(fire.isIdle).toBe(false);
  burn(fire, 1.2);
  expect(fire.isIdle).toBe(true);
});

// Ring sparks live 0.65 seconds on average, so 3400 a second settles near 2210. Three seconds
// outlasts both the opening and the ignition burst.
it.each([30, 144])('keeps about as many sparks on the ring at %i frames a second', (framesPerSecond) => {
  const fire = new FirePortalRenderer();
  fire.setPortal({ ...ring, phase: 'open' });
  burn(fire, 3, framesPerSecond);
  expect(fire.sparks.length).toBeGreaterThan(2000);
  expect(fire.sparks.length).toBeLessThan(2400);

  const orbiting = fire.sparks.filter((spark) => spark.orbitsPortal);
  const meanRadius = sum(orbiting.map(({ x, y }) => Math.hypot(x - center.x, y - center.y))) / orbiting.length;
  expect(Math.abs(meanRadius - ring.radius)).toBeLessThan(0.15 * ring.radius);
});

// The two seconds let the charging sparks die, leaving only the burst to measure. The cross
// product of offset and velocity cancels the outward part, so its sign is the spin.
it.each([1, -1])('spins the way the pointer circled (%i)', (direction) => {
  const fire = new FirePortalRenderer();
  const stretch = [0, 20 * direction].map((offset) => ({ x: center.x + 100, y: center.y + offset }));
  fire.emitChargingTrail(stretch, center, 1);
  burn(fire, 2);
  fire.setPortal({ ...ring, phase: 'opening' });
  const spins = fire.sparks.map(
    (spark) => (spark.x - center.x) * spark.velocityY - (spark.y - center.y) * spark.velocityX,
  );
  expect(new Set(spins.map(Math.sign))).toEqual(new Set([direction]));
});

it('needs a stretch of path to charge from, and never holds more than its limit', () => {
  const fire = new FirePortalRenderer();
  fire.emitChargingTrail([center], center, 1);
  expect(fire.isIdle).toBe(true);
  // At full progress a call asks for 40 sparks, so 200 calls ask for 8000, well over the limit.
  for (let tick = 0; tick < 200; tick++) fire.emitChargingTrail([center, { x: 0, y: 0 }], center, 1);
  expect(fire.sparks).toHaveLength(5200);
});
