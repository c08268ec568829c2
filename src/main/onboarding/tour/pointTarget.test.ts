/*
 * Checks which screen items the orb may circle, which one wins, and where it points when there is
 * none. The picking tests share one display of 1000 by 800 with a menu bar of 24.
 */
import type { Rect } from '@common/geometry/rect';
import type { ScreenMapItem } from '@main/screen/map/screenMap';
import { expect, it } from 'vitest';
import { fallbackSpot, pickTourPointTarget } from './pointTarget';

/**
 * The default place is centred at (500, 400), the middle of that display, and passes every size
 * and position rule. A test changes just what it is about.
 */
function item(text: string, place: Partial<Rect> = {}, role?: string): ScreenMapItem {
  const rect = { x: 470, y: 390, width: 60, height: 20, ...place };
  return { id: 1, text, role, screenshot: rect, local: rect };
}

const pick = (...items: ScreenMapItem[]) =>
  pickTourPointTarget({ items }, { width: 1000, height: 800 }, 24, { x: 954, y: 528 });

it.each([
  ['too wide', item('Search', { width: 430 })],
  ['too small', item('Search', { height: 12 })],
  ['in the menu bar', item('File', { y: 26 })],
  ['near the orb', item('Send', { x: 830, y: 520 })],
  ['partly off the display', item('Send', { x: -10 })],
  ['without a name', item('12:45')],
  ['a sentence', item('one two three four five')],
])('never circles what is %s', (_, unfit) => {
  expect(pick(unfit)).toBeNull();
});

// The buttons score about 3 + 0.5 + 1.04, the centred text 0 + 0.5 + 3. Half the button's diagonal
// is about 100, so the radius stops at 64.
it('prefers a control to text in the middle, and the first of equals, in any script', () => {
  const corner = { x: 100, y: 100, width: 200 };
  const target = pick(item('Inbox'), item(' Отправить ', corner, 'button'), item('Send', corner, 'button'));
  expect(target).toEqual({ x: 200, y: 110, radius: 64, label: 'Отправить' });
});

it('falls back to the title bar of a window on this display, or else to the menu bar', () => {
  const display = { x: -1000, y: 0, width: 1000, height: 800 };
  expect(fallbackSpot({ x: -900, y: 50, width: 120, height: 300 }, display, 24)).toEqual({ x: 160, y: 64 });
  expect(fallbackSpot({ x: 20, y: 50, width: 600, height: 300 }, display, 24)).toEqual({ x: 850, y: 12 });
});
