/*
 * Pins where the labels and the title pill of a stage land, with a model 200 wide and centred at x
 * 300 in a stage of 600 by 400. Label cases build anchors at one shared point, so that crowding
 * and side choice do the work. The pill case compares the pill's place with the rectangle that
 * takes clicks.
 */
import { containsPoint } from '@common/geometry/rect';
import { expect, test } from 'vitest';
import type { LabelAnchor } from '../frameInfo';
import { hitRectOf, pillPosition } from './freeStageLayout';
import { type LabelRoom, layOutLabels } from './labelLayout';

const bounds = { left: 200, right: 400, top: 60, bottom: 340 };
const room: LabelRoom = {
  width: 600,
  height: 400,
  limits: { left: 0, right: 600 },
  widthOf: (label) => 10 * label.length,
};

function anchors(count: number, x: number, y = 100, labelOf = (index: number) => `part ${index}`): LabelAnchor[] {
  return Array.from({ length: count }, (_, index) => {
    const ends = { left: { x: x - 5, y }, right: { x: x + 5, y } };
    return { partId: String(index), label: labelOf(index), isText: false, x, y, ...ends };
  });
}

/**
 * One letter for each anchor, in the order given: l, r, or a dash where no label was placed.
 */
function sidesOf(labelled: LabelAnchor[], within = room): string {
  const placed = layOutLabels(labelled, bounds, within);
  return labelled.map(({ partId }) => placed.find((place) => place.partId === partId)?.side[0] ?? '-').join('');
}

test('labels go to the side that they lean to, as far as balance and room allow', () => {
  // Left may lead by one before a label is sent across: l, l, then r at 2 against 0, and so on.
  expect(sidesOf(anchors(6, 220))).toBe('llrlrl');
  expect(sidesOf(anchors(4, 300))).toBe('rlrl');
  // The widest label needs 26 + 60 points, and 400 + 86 passes the limit of 450, so the right side
  // is out.
  expect(sidesOf(anchors(3, 380), { ...room, limits: { left: 0, right: 450 } })).toBe('lll');
  expect(sidesOf(anchors(3, 380, 100, () => 'spoke'))).toBe('r--');
});

test('a label changes sides only once its part is well past the middle', () => {
  const before = layOutLabels(anchors(1, 280), bounds, room);
  // Offsets from the middle are 20, within the 36 that hold a label to its old side, and 50,
  // beyond it.
  expect([320, 350].map((x) => layOutLabels(anchors(1, x), bounds, room, before)[0]?.side)).toEqual(['left', 'right']);
});

test.each([3, 60])('%i crowded labels stay apart and inside the stage', (count) => {
  const placed = layOutLabels(anchors(count, 380, 390), bounds, room);
  // Each side holds floor((400 - 28) / 30) + 1 = 13 labels.
  expect(placed).toHaveLength(Math.min(count, 26));
  for (const { side, y, partId } of placed) {
    const others = placed.filter((other) => other.side === side && other.partId !== partId);
    // A label alone on its side passes, since the minimum of nothing is Infinity.
    expect(Math.min(...others.map((other) => Math.abs(other.y - y)))).toBeGreaterThanOrEqual(30);
    // Heights run from 14 to 386, which is 186 either way from the middle.
    expect(Math.abs(y - 200)).toBeLessThanOrEqual(186);
  }
});

test('a label too long for either side moves in rather than off the card, and takes no other with it', () => {
  // At 250 wide the first label ends at the limit, 600 - 250 = 350; the second keeps 400 + 26.
  const labelled = anchors(2, 380, 100, (index) => (index === 0 ? 'x'.repeat(25) : 'short'));
  expect(layOutLabels(labelled, bounds, room)).toMatchObject([
    { side: 'right', x: 350 },
    { side: 'right', x: 426 },
  ]);
});

test.each([
  [60, 16],
  [20, 350],
])('the pill of a model whose top is at %i sits at %i and takes clicks', (top, y) => {
  const narrow = { ...bounds, top, left: 290, right: 310 };
  const hit = hitRectOf(narrow, { x: 1000, y: 100, width: 600, height: 400 }, 200);
  expect(pillPosition(narrow, 400)).toEqual({ x: 300, y });
  // The model's own hit area ends at x 326, so only the pill, from 200 to 400, can cover 395.
  expect(containsPoint(hit, { x: 1000 + 395, y: 100 + y + 30 })).toBe(true);
});
