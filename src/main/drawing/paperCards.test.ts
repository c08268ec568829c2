/*
 * Checks what drawing programs put on paper cards: where a card lands, which items its calls
 * produce, and which calls are refused with a note. Most tests run a program through a
 * DrawingStudio and compare the items that come out. Tests about later turns call draw twice on
 * one studio, since the second program has to find what the first one left. The last table skips
 * programs and hands raw ops to readOp, so it covers the checks made on the reading side alone.
 */
import { DrawingStudio, drawingScreen } from '@dev/testing/underTest/drawingStudio';
import { describe, expect, test } from 'vitest';
import { DrawingBoard } from './drawingBoard';
import { readOp } from './ops/readOp';

/**
 * The card is made before the program under test runs, so its id is d1.p1 and the program reaches
 * it as p. Only the inner items are returned, without their card ids.
 */
async function drawOnCard(program: string) {
  const { all, notes } = await new DrawingStudio().draw(`const p = paper(); ${program}`);
  return { items: all('paperItem').map(({ item }) => item), notes };
}

/**
 * Allows a difference below 0.05, enough for rounded expectations such as 34.64 for 40 times the
 * cosine of 30 degrees.
 */
const near = (value: number) => expect.closeTo(value, 1);

describe('where a card goes', () => {
  // The first row is held by the width: 0.74 of 1440 is 1066, and 640 high follows from 1000 by
  // 600. In the third, w 1000 is 500 on the display and is raised to the minimum of 620. The last
  // size is clamped to [300, 1600], and the height of 796 is what the display leaves for a card
  // and its questions.
  test.each([
    ['{}', 1440, 900, { x: 187, y: 97, width: 1066, height: 640 }],
    ['{}', 1920, 1080, { x: 370, y: 153, width: 1180, height: 708 }],
    ['{ at: { x: 1600, y: 400, w: 1000 } }', 1440, 900, { x: 800, y: 200, width: 620, height: 372 }],
    ['{ at: { x: 9000, y: 9000 } }', 1440, 900, { x: 804, y: 408, width: 620, height: 372 }],
    ['{ at: { x: 0, y: 0, w: 9000 }, size: [100, 5000] }', 1440, 900, { y: 34, height: 796 }],
  ])('paper(%s) on %i by %i', async (options, width, height, rect) => {
    // The screenshot has twice the display's resolution, so positions in the options come out
    // halved: x 1600 lands at 800.
    const screen = drawingScreen(width, height, { screenshotWidth: 2 * width, screenshotHeight: 2 * height });
    const { all } = await new DrawingStudio(screen).draw(`paper(${options});`);
    expect(all('paper')).toMatchObject([{ rect }]);
  });
});

// Expected items are partial, but their number and order must match, which is why p.cycle lists
// empty objects. Several rows show limits at work: x 9000 stops at 5000, 12 tokens become 8, a
// bend of 3 becomes 1. Others show bad input dropped without a note: an unknown color turns
// undefined, and blank texts and list entries vanish.
test.each([
  ["p.node(200, 300, 'db', { icon: 'database' })", [{ x: 200, label: 'db', shape: 'none' }]],
  [
    "p.node([9000, 300], 7, { icon: 'sun', shape: 'star', color: 'Blue' })",
    [{ x: 5000, label: '7', shape: 'box', color: 'blue' }],
  ],
  ["p.node({ text: 'middle', color: 'url(x)' })", [{ x: 500, y: 336, label: 'middle', color: undefined }]],
  [
    "for (const color of ['ink', 'salmon', 'charcoal', 'amber']) p.shape('dot', { color })",
    [{ color: 'ink' }, { color: 'salmon' }, { color: '#3a3d44' }, { color: undefined }],
  ],
  [
    'p.arrow([0, 0], { x: 5, y: 5 }, { tokens: 12, bend: 3 })',
    [{ to: [5, 5], bend: 1, tokens: { count: 8, icon: 'dot' } }],
  ],
  ["p.text(500, 300, 'one'); p.text(500, 300, 'two'); p.text(0, 0, '  ')", [{ y: 300 }, { y: near(343.8) }]],
  ["p.list(500, 300, ['a', '', 2], { size: 70 })", [{ items: ['a', '2'], size: 60 }]],
  ["p.shape('triangle', { x: 500, y: 300, r: 40 })", [{ shape: 'polygon', y: near(290), rx: near(34.64) }]],
  ["p.shape('wave', { from: [0, 300], to: [900, 300], waves: 20 })", [{ shape: 'curve', x: 450, rx: 450 }]],
  ["p.shape('arc', { r: 100, from: 0, to: 90 })", [{ x: near(550), y: near(286) }]],
  ["p.shape('disk', { size: 'large' })", [{ rx: 62, fill: 'soft' }]],
  [
    'const cell = p.grid(3, 2)[4]; p.node(cell.x, cell.y); p.node(p.grid(2, 1, { area: cell })[0])',
    [
      { x: 500, y: 451 },
      { x: 425, y: 451 },
    ],
  ],
  [
    "p.row(['a', { label: 'b', color: 'red' }], { color: 'blue' })",
    [
      { x: 275, color: 'blue' },
      { x: 725, color: 'red' },
    ],
  ],
  [
    "p.flow(['a', 'b'], { loop: true, labels: ['to'] })",
    [{ label: 'a' }, { label: 'b' }, { kind: 'arrow', label: 'to' }],
  ],
  ["p.cycle(['a', 'b', 'c'])", [{ y: 152 }, { x: near(715.1), y: near(428) }, {}, {}, {}, { to: 'd1.i2' }]],
  [
    "const s = p.stack({ top: 200, gap: 0 }); s.add(['a', 'b']); s.gap(10); s.add({ label: 'c' })",
    [{ y: near(237.7) }, { y: near(310.4) }],
  ],
  [
    "p.compare(['a', 'b'])[1].add('words')",
    [{ color: 'blue' }, { color: 'orange' }, { x1: 500 }, { x: 725, maxWidth: 420 }],
  ],
])('%s', async (program, expected) => {
  expect(await drawOnCard(program)).toMatchObject({ items: expected, notes: '' });
});

// The name 'constructor' is one that plain objects inherit, so a careless lookup would find
// something under it. The 261 dividers are more than one card takes.
test.each([
  ['p.arrow([1, 2], null)', 'an arrow needs two ends (handles or [x, y] points)'],
  ["p.shape('curve', { points: [[1, 2], 'x'] })", "p.shape('curve') needs points"],
  ["p.shape('constructor')", "p.shape doesn't know 'constructor'"],
  [
    'const gone = p.node(1, 2); erase(gone); p.arrow(gone, [0, 0])',
    'an arrow pointed at something not on the paper, so it was left out',
  ],
  ['p.arrow(paper().node(1, 2), [0, 0])', 'an arrow reached for something on another paper'],
  ['range(261).forEach(() => p.divider())', 'the paper is full; some items were left out'],
])('%s is refused with a note', async (program, note) => {
  const { items, notes } = await drawOnCard(program);
  expect(notes).toContain(note);
  // Nodes and dividers drawn along the way may remain; only the refused arrow or shape must be
  // absent.
  expect(items.filter(({ kind }) => kind === 'arrow' || kind === 'shape')).toEqual([]);
});

test('a later turn draws on the same card and reaches its nodes by their labels', async () => {
  const studio = new DrawingStudio();
  await studio.draw("paper({ subtitle: 'lower area' }).node(200, 300, 'Browser');");
  // The label matches in another case, 'browser' for 'Browser'. This result holds the second
  // turn's items only, so the node of the first turn is not among them.
  const { all, notes } = await studio.draw("const p = get('paper'); p.arrow(get('browser'), p.node(700, p.area.top));");
  expect(notes).toBe('');
  expect(all('paperItem')).toMatchObject([
    { paperId: 'd1.p1', group: 'd2.', item: { y: 130 } },
    { paperId: 'd1.p1', item: { from: 'd1.i2', to: 'd2.i1' } },
  ]);
});

// The name is that of the program's own variable, and x is read after the move: 200 + 400 = 600.
test('a kept name tells a later turn where the thing was moved to', async () => {
  const studio = new DrawingStudio();
  await studio.draw("const server = paper().node(200, 300);\nsay('it moves.');\nmove(server, { by: [400, 0] });");
  expect((await studio.draw("say(get('server').x)")).spoken).toBe('600');
});

// Both displays hold two cards of the minimum width: on 1366, (1334 + 18) / (620 + 18) rounds down
// to 2.
test.each([
  ['a tall card', 1440, 900, 'scene3d(); paper({ size: [600, 900] })'],
  ['a model on a low display', 1366, 768, 'paper(); scene3d()'],
])('%s erases nothing that the row has room for', async (_name, width, height, program) => {
  const studio = new DrawingStudio(drawingScreen(width, height));
  const { all } = await studio.draw(program);
  expect(all('erase')).toEqual([]);
  // The first paper is the older card as first drawn; after it come that card resized and the new
  // one.
  expect(all('paper').slice(1)).toHaveLength(2);
});

// The height allows 796 * 600 / 900, so 531 wide, although the slot has 695. The default card
// fills its slot.
test('a tall card that joins a row stays on the display', async () => {
  const { all } = await new DrawingStudio().draw('paper({ size: [600, 900] }); paper()');
  expect(all('paper').slice(1)).toMatchObject([{ rect: { y: 50, width: 531, height: 797 } }, { rect: { width: 695 } }]);
});

// An expectation of undefined means that the item is refused; the others are repaired, such as a
// triangle, which is no raw shape, read as a circle.
test.each([
  [{ kind: 'shape', shape: 'polygon', points: [[1, 2]] }, undefined],
  [
    {
      kind: 'shape',
      shape: 'polygon',
      points: [
        [1e300, 2],
        [3, 4],
      ],
    },
    {
      points: [
        [5000, 2],
        [3, 4],
      ],
    },
  ],
  [
    { kind: 'shape', shape: 'triangle', rx: -4, fill: 'x' },
    { shape: 'circle', rx: 0.5, fill: 'none' },
  ],
  [
    { kind: 'arrow', from: [1, 2], to: [3, 4], tokens: 5, dashed: 1 },
    { tokens: undefined, dashed: false },
  ],
  [{ kind: 'highlight', target: 'card' }, undefined],
  [{ kind: 'toString' }, undefined],
])('the forged item %j is read with the same care', (item, expected) => {
  const turn = {
    board: new DrawingBoard(),
    screen: drawingScreen(),
    idPrefix: 'd1.',
    notes: [],
    tally: { cards: 0, scenes: 0, costs: {} },
  };
  // The item names this card by its id, so the card has to be on the board first.
  readOp({ op: 'paper', id: 'd1.p1' }, turn);
  const read = readOp({ op: 'paperItem', id: 'item', paper: 'd1.p1', item }, turn);
  expect(read).toEqual(expected ? expect.objectContaining({ item: expect.objectContaining(expected) }) : null);
});
