/*
 * Checks when a rough point snaps to a menu bar item, with one fake item and no model client, so
 * the zoom step never runs.
 */
import { fakeCapture } from '@dev/testing/fakes/fakeCapture';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { expect, it, vi } from 'vitest';
import { refineTarget } from './refineTarget';

vi.mock('@main/screen/pointing/menuBarItems', () => ({
  getMenuBarItems: async () => [{ name: 'Battery', x: 990, y: 2, width: 20, height: 20 }],
}));

/**
 * The centre of the fake item: 990 + 10 and 2 + 10.
 */
const icon = { x: 1000, y: 12 };

// The first pair tests the distance, 319 against 321 with a limit of 320. The second is far off to
// the side and tests the band, which ends before 60. The last is close, but its label matches no
// item.
it.each([
  { label: 'battery icon', rough: { x: 1000, y: 331 }, isMoved: true },
  { label: 'battery icon', rough: { x: 1000, y: 333 }, isMoved: false },
  { label: 'battery icon', rough: { x: 100, y: 59 }, isMoved: true },
  { label: 'battery icon', rough: { x: 100, y: 60 }, isMoved: false },
  { label: 'the clock', rough: { x: 1005, y: 14 }, isMoved: false },
])('moves "$label" at $rough to the menu bar item: $isMoved', async ({ label, rough, isMoved }) => {
  const capture = fakeCapture({ displayBounds: installFakeDesktop().displays.primary().bounds });
  const target = { capture, screenshotPoint: { x: 0, y: 0 }, roughGlobalPoint: rough, label };
  expect(await refineTarget(target, null)).toEqual(isMoved ? icon : rough);
});
