/*
 * Checks which promise callers get while a run lasts, after it fails and after it is abandoned.
 */
import { expect, it } from 'vitest';
import { SingleFlight } from './singleFlight';

it('shares a run while it lasts, and starts another once it has failed', async () => {
  const flight = new SingleFlight<string>();
  const failing = flight.run(() => Promise.reject(new Error('offline')));
  // The second work is not called: both callers hold the same promise.
  expect(flight.run(async () => 'shared')).toBe(failing);
  await expect(failing).rejects.toThrow('offline');
  expect(await flight.run(async () => 'fresh')).toBe('fresh');
});

it('keeps the newer run when an abandoned one ends', async () => {
  const flight = new SingleFlight();
  const abandoned = flight.run(async () => {});
  flight.abandon();
  const newer = flight.run(() => new Promise(() => {}));
  // The old run's cleanup is over by now, and must not have cleared its successor.
  await abandoned;
  expect(flight.current).toBe(newer);
});
