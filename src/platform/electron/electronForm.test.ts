/*
 * Tests the delayed hiding of the dock icon and the filtering of shortcuts in a transparent
 * window, both without a real Electron. The dock test drives a fake clock, and the shortcut test
 * sends key events to the last window that the fake has recorded.
 */
import { app, machine } from '@dev/testing/fakes/fakeElectron';
import { afterEach, expect, it, vi } from 'vitest';
import { dockIconSwitch } from './dockIcon';
import { createElectronWindow } from './electronWindow';

// Vitest hoists this call above the imports, so the modules under test get the fake as well.
vi.mock('electron', () => import('@dev/testing/fakes/fakeElectron'));

afterEach(() => void vi.useRealTimers());

it('hides a dock icon that has only just appeared once it may, unless it is wanted again', () => {
  vi.useFakeTimers();
  const dock = { show: vi.fn(), hide: vi.fn() };
  const setVisible = dockIconSwitch(dock);
  // The second show cancels the pending hide, so running every timer hides nothing.
  for (const isVisible of [true, false, true]) setVisible(isVisible);
  vi.runAllTimers();
  for (const isVisible of [true, false]) setVisible(isVisible);
  // The hide is due 1100 ms after the show, so 1000 ms is still too early.
  vi.advanceTimersByTime(1000);
  expect(dock.hide).not.toHaveBeenCalled();
  vi.runAllTimers();
  expect(dock.hide).toHaveBeenCalledOnce();
});

it.each([
  [{ alt: true, key: 'F4' }, false],
  [{ meta: true, key: 'w' }, false],
  [{ meta: true, key: 'h' }, false],
  [{ meta: true, key: 'v' }, true],
])('lets %o in an overlay reach the system: %s', async (keys, isHandled) => {
  app.isPackaged = false;
  await app.whenReady();
  createElectronWindow({ width: 1, height: 1, transparent: true });
  const { webContents } = machine.windows.at(-1) ?? expect.unreachable();
  const press = new Event('key', { cancelable: true });
  webContents.emit('before-input-event', press, keys);
  // A key reaches the system only if neither barrier stops it: Alt+F4 is prevented as an event,
  // Command+W by ignoring the menu.
  expect(!press.defaultPrevented && !webContents.isMenuIgnored).toBe(isHandled);
});
