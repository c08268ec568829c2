/*
 * Drives the updater with a fake desktop and fake timers, playing the update client by emitting
 * its events by hand. The cases separate checks that the user asked for, which show their outcome,
 * from background checks, which stay quiet unless they find something.
 */
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AppUpdater } from './appUpdater';

function startUpdater(isPackaged = true) {
  const { updates } = installFakeDesktop({ isPackaged });
  const updater = new AppUpdater();
  updater.start();
  return { updater, updates };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('never checks in a development run, and says why', () => {
  const { updater, updates } = startUpdater(false);
  updater.checkNow();
  // In a development run start() returns before it sets its timers, so there is no check to fire.
  vi.runAllTimers();
  expect(updates.check).not.toHaveBeenCalled();
  expect(updater.currentStatus).toMatchObject({ phase: 'error', error: expect.stringContaining('development build') });
});

it('checks in the background without showing that it found nothing or failed', () => {
  const { updater, updates } = startUpdater();
  // The first check comes after 30 seconds and the second at the six-hour mark.
  vi.advanceTimersByTime(6 * 3_600_000);
  expect(updates.check).toHaveBeenCalledTimes(2);

  updates.events.emit('notAvailable');
  updates.events.emit('available', '1.1.0');
  updates.events.emit('failure', 'disk full');
  expect(updater.currentStatus.phase).toBe('idle');

  // The failure arrives when the phase is already "up-to-date", so it no longer belongs to a
  // user's check and changes nothing.
  updater.checkNow();
  updates.events.emit('notAvailable');
  updates.events.emit('failure', 'offline');
  expect(updater.currentStatus.phase).toBe('up-to-date');
});

it('follows a download, and restarts only once it is ready', () => {
  const { updater, updates } = startUpdater();
  // The second call finds a check in flight and the later one a download, so only one check is
  // made.
  updater.checkNow();
  updater.checkNow();
  updates.events.emit('available', '1.1.0');
  updates.events.emit('progress', 41.6);
  updater.checkNow();
  updater.restartToUpdate();
  expect(updater.currentStatus).toEqual({ phase: 'downloading', availableVersion: '1.1.0', progressPercent: 42 });

  updates.events.emit('downloaded', '1.1.0');
  updater.restartToUpdate();
  expect(updates.check).toHaveBeenCalledOnce();
  expect(updates.quitAndInstall).toHaveBeenCalledOnce();
});

// The last row shows that an unknown message is quoted up to 140 characters.
it.each([
  ['net::ERR_INTERNET_DISCONNECTED', "Couldn't reach the update server. Check the connection and try again."],
  ['Cannot find latest-mac.yml', 'No update feed for this build yet.'],
  ['x'.repeat(200), `The update check failed: ${'x'.repeat(140)}`],
])("explains failure %# of the user's check", (message, error) => {
  const { updater, updates } = startUpdater();
  updater.checkNow();
  updates.events.emit('failure', message);
  expect(updater.currentStatus).toMatchObject({ phase: 'error', error });
});
