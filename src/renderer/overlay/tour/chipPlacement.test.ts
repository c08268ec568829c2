/*
 * Checks chip positions on a 1000 by 800 display with a 260 by 40 chip.
 */
import { expect, it } from 'vitest';
import { clearOfDaughter, placeChip } from './chipPlacement';

const list = { y: 100, width: 240, height: 400 };

// Both coach cases sit at the limit: 290 - 260 - 14 = 16 just meets the screen inset, while 289
// gives 15 and sends the chip to 289 + 240 + 14 = 543.
it.each([
  ['above an orb on the right', { x: 960, y: 500 }, null, { x: 722, y: 420 }],
  ['below an orb at the top left', { x: 24, y: 50 }, null, { x: 16, y: 90 }],
  ['left of what is explained', { x: 960, y: 500 }, { ...list, x: 290 }, { x: 16, y: 280 }],
  ['right of it when there is no room', { x: 960, y: 500 }, { ...list, x: 289 }, { x: 543, y: 280 }],
])('puts the chip %s', (_, home, coach, place) => {
  expect(placeChip(home, { width: 1000, height: 800 }, { width: 260, height: 40 }, coach)).toEqual(place);
});

// On the right, 960 - 28 - 260 = 672; on the left, 24 + 28 = 52.
it.each([
  ['at the right edge', { x: 722, y: 420 }, { x: 960, y: 434 }, 672],
  ['at the left edge', { x: 16, y: 90 }, { x: 24, y: 116 }, 52],
  ['only when it covers it', { x: 722, y: 690 }, { x: 894, y: 770 }, 722],
])("makes room for a spark's orb %s", (_, place, daughter, x) => {
  const moved = clearOfDaughter(place, daughter, { width: 1000, height: 800 }, { width: 260, height: 40 });
  expect(moved).toEqual({ x, y: place.y });
});
