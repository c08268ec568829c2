/*
 * Tests how menu bar icons are read, cached, found by a spoken or written label, and placed in a
 * screenshot. The reading tests run against a fake desktop whose process runner stands in for the
 * macOS script. The others pass the fixed items straight to the functions under test.
 */
import { fakeCapture } from '@dev/testing/fakes/fakeCapture';
import { fakeDisplay, installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { afterEach, expect, it, vi } from 'vitest';
import { getMenuBarItems } from './menuBarItems';
import { findMenuBarItem, formatMenuBarContext, menuBarQuestionPattern } from './menuBarTargets';

const item = (name: string, x: number) => ({ name, x, y: 0, width: 40, height: 24 });
/**
 * The first name carries a changing state, the second a non-breaking hyphen, and the last two sit
 * far left, which the tests below rely on.
 */
const items = [
  item('Battery, 80 percent', 1380),
  item('Wi\u2011Fi', 1300),
  item('天気', 20),
  item('Control Center', 100),
];

afterEach(() => vi.useRealTimers());

it('shares one read, lets it outlive the budget, and keeps what it found through a failure', async () => {
  // Fake timers also drive Date.now, so the cache ages as the clock is advanced.
  vi.useFakeTimers();
  const { processes } = installFakeDesktop({ os: 'darwin' });
  const output = Promise.withResolvers<string>();
  processes.run.mockReturnValue(output.promise);
  // The output is still pending when both budgets run out, so both callers get an empty list while
  // the read goes on.
  const impatient = Promise.all([getMenuBarItems(400), getMenuBarItems(400)]);
  await vi.advanceTimersByTimeAsync(400);
  expect(await impatient).toEqual([[], []]);

  output.resolve(JSON.stringify(items));
  await vi.advanceTimersByTimeAsync(4000);
  expect(await getMenuBarItems()).toEqual(items);
  // Two runs are one per mode, shared by both callers. Four seconds later both caches are still
  // fresh, and merging drops the icons that both modes found.
  expect(processes.run).toHaveBeenCalledTimes(2);

  processes.run.mockRejectedValue(new Error('timed out'));
  // The reads are now six seconds old: past the five for the system's icons, within the minute for
  // the others. One more run follows, and its failure leaves the earlier items in place.
  await vi.advanceTimersByTimeAsync(2000);
  expect(await getMenuBarItems()).toEqual(items);
  expect(processes.run).toHaveBeenCalledTimes(3);
});

it('reads nothing without the permission', async () => {
  const { permissions, processes } = installFakeDesktop({ os: 'darwin' });
  permissions.isAccessibilityTrusted.mockReturnValue(false);
  expect(await getMenuBarItems()).toEqual([]);
  expect(processes.run).not.toHaveBeenCalled();
});

it.each([
  ['the wifi icon', 'Wi\u2011Fi'],
  ['Control Centre', 'Control Center'],
  ['battery level in the menu bar', 'Battery, 80 percent'],
  ['top icon', undefined],
  ['percent', undefined],
])('finds the item that "%s" names', (label, name) => {
  expect(findMenuBarItem(items, label)?.name).toBe(name);
});

it("places the icons from the right edge of the screenshot's display", () => {
  const displayBounds = { x: -1000, y: 200, width: 1000, height: 600 };
  installFakeDesktop({
    displays: [fakeDisplay(1, { x: 0, y: 0, width: 1440, height: 900 }), fakeDisplay(2, displayBounds)],
  });
  // Icons keep their distance from the right edge. Wi-Fi's centre is 1440 - 1320 = 120 points from
  // it, so 880 on this display, which is 440 at half scale.
  const capture = fakeCapture({ displayBounds, screenshotWidthInPixels: 500, screenshotHeightInPixels: 300 });
  expect(formatMenuBarContext(items, capture)).toBe(
    `<menu_bar screen="1">menu bar icons, exact centres in screen 1's screenshot pixels: Wi-Fi (440, 6) · Battery (480, 6)</menu_bar>`,
  );
  // The other two are 1400 and 1320 points from the right edge, more than this display's width of
  // 1000, so no block is written.
  expect(formatMenuBarContext(items.slice(2), capture)).toBe('');
});

// Case does not matter, but "time" inside "sometimes" must not count.
it.each([
  ['What TIME is it', true],
  ['that icon up at the top', true],
  ['sometimes it crashes', false],
])('tells whether "%s" is about the menu bar', (words, isAbout) => {
  expect(menuBarQuestionPattern.test(words)).toBe(isAbout);
});
