/*
 * Follows a card through time by asking for its state at chosen moments. The first test moves and
 * recolours a curve, the second tracks the pen over the title and two items. Times are passed in,
 * so no clock or timer is involved.
 */
import type { PaperItem } from '@common/drawing/paperItem';
import { expect, test } from 'vitest';
import { type CardEffect, glideEndMs, placeItems, recolorsAt } from './cardEffects';
import { penOnCard } from './cardPen';
import { layOutPaper } from './layout/layOutPaper';

const line: PaperItem = {
  kind: 'shape',
  shape: 'curve',
  ...{ x: 150, y: 200, rx: 50, ry: 1, rotation: 0, fill: 'none', labelSide: 'auto', arrow: false },
  points: [
    [100, 200],
    [200, 200],
  ],
};
const items = [
  { id: 'line', item: line, group: 'd1.' },
  { id: 'rule', item: { kind: 'divider', x1: 100, y1: 400, x2: 300, y2: 400 } satisfies PaperItem, group: 'd1.' },
];
const revealsAt = (starts: Record<string, number>) =>
  new Map(Object.entries(starts).map(([id, startMs]) => [id, { startMs, durationMs: 1000 }]));

test('a shape glides whole, and each change waits for its own reveal', () => {
  const effects: CardEffect[] = [
    { type: 'move', id: 'glide', target: 'line', to: [350, 200], secs: 1 },
    { type: 'move', id: 'jump', target: 'line', to: [50, 200], secs: 0 },
    { type: 'move', id: 'unheard', target: 'line', to: [900, 200], secs: 9 },
    { type: 'recolor', id: 'paint', target: 'line', color: 'red' },
  ];
  const reveals = revealsAt({ glide: 1000, jump: 3000, paint: 2000 });
  for (const [nowMs, x] of [
    [999, 150],
    [1500, 250],
    [2999, 350],
    [3000, 50],
  ] as const) {
    expect(placeItems(items, effects, reveals, nowMs)[0]?.item).toMatchObject({
      x,
      points: [
        [x - 50, 200],
        [x + 50, 200],
      ],
    });
  }
  // The glide is over at 2000 and the jump at 3000. The unheard move does not count, despite its
  // nine seconds.
  expect(glideEndMs(effects, reveals)).toBe(3000);
  expect([1999, 2000].map((nowMs) => recolorsAt(effects, reveals, nowMs).get('line'))).toEqual([undefined, 'red']);
});

test('the pen writes the title, follows whatever was begun last, and is then put down', () => {
  const layout = layOutPaper({ items, size: [1000, 600], title: 'title', measure: () => 200 });
  const penAt = (nowMs: number) => penOnCard(layout, items, 0, revealsAt({ line: 1000, rule: 1600 }), nowMs);
  // The title is done at 700 and the line starts at 1000, so at 800 there is no pen. At 1850 both
  // items are under way, and the rule, begun later, has the pen a quarter along. It ends at 2600
  // exactly.
  expect([350, 800, 1500, 1850, 2600].map(penAt)).toEqual([
    { x: 140, y: 50, atMs: 0 },
    null,
    { x: 150, y: 200, atMs: 1000 },
    { x: 150, y: 400, atMs: 1600 },
    null,
  ]);
});
