/*
 * Checks the layout of whole drawings, from program text to final geometry. `layOut` runs one or
 * more turns in a single studio, gathers their items and passes them to `layOutPaper` with a
 * simple text measure, so the expected positions don't depend on real fonts. The tests then
 * compare boxes, sampled arrow lines, and the scale and shift that fit the content to the card.
 * Two tests call `layOutPaper` directly, to control the items or the title themselves.
 */
import { type Rect, rectCenter, rectsOverlap } from '@common/geometry/rect';
import { DrawingStudio } from '@dev/testing/underTest/drawingStudio';
import { drawingExamples } from '@main/brain/prompts/drawingExamples';
import { describe, expect, test } from 'vitest';
import { layOutPaper } from './layOutPaper';
import type { GeometryOf, PaperGeometry } from './paperGeometry';
import { lineCrosses } from './polylines';

/**
 * Every character is half the font size wide, so ten characters at size 16 measure 80. The exact
 * numbers expected below rest on this.
 */
const measure = (text: string, fontSize: number) => (text.length * fontSize) / 2;

/** Each program is a turn that draws on the card `p`. */
async function layOut(programs: string[], maximumHeight?: number) {
  // One studio serves all the turns, so that a later program can fetch the paper that the first
  // one made.
  const studio = new DrawingStudio();
  const items = [];
  for (const [turn, program] of programs.entries()) {
    // A program that calls `paper(` itself gets no opening, which would declare a second paper.
    const opening = program.includes('paper(') ? '' : `const p = ${turn ? "get('paper')" : 'paper()'};`;
    items.push(...(await studio.draw(opening + program)).all('paperItem'));
  }
  const layout = layOutPaper({ items, size: [1000, 600], title: 'title', maximumHeight, measure });
  const all = <Kind extends PaperGeometry['kind']>(kind: Kind) =>
    [...layout.geometry.values()].filter((each): each is GeometryOf<Kind> => each.kind === kind);
  return { ...layout, all };
}

describe('items that collide', () => {
  test('within a turn, the later steps aside by the shortest way', async () => {
    const { all } = await layOut(["p.node(500, 300, 'first'); p.node(500, 300, 'other');"]);
    // A node with one line of text is 50.84 high. Moving up by that height and a gap of 8 is
    // shorter than moving sideways past the wider box.
    expect(all('node').map(({ box }) => rectCenter(box).y)).toEqual([300, expect.closeTo(300 - 50.84 - 8)]);
  });

  test('a later turn moves down as a block, shapes and all, but for its rules', async () => {
    const { all } = await layOut([
      "p.node(500, 300, 'first');",
      "p.node(500, 300, 'later'); p.shape('line', { from: [100, 300], to: [200, 300] }); p.divider({ y: 300 });",
    ]);
    // The block moves down by the node's height and a gap of 10. The line shape moves by the same
    // amount though it touches nothing, while the divider stays where it was put.
    expect(all('node').map(({ box }) => rectCenter(box).y)).toEqual([300, expect.closeTo(360.84)]);
    expect(all('shape')[0]?.points[0]?.y).toBeCloseTo(360.84);
    expect(all('divider')[0]?.from.y).toBe(300);
  });
});

test('long entries of compared lists wrap within their columns, under one marker each', async () => {
  const { all, content } = await layOut([
    `for (const column of p.compare(['tcp', 'udp'])) {
       column.add(['short', 'lost packets stay lost, and the app has to cope with that']);
       column.add('under the list');
     }`,
  ]);
  // The second entry wraps onto a second line, which gets an empty marker. Both lists must start
  // at the same height.
  const list = { markers: ['•', '•', ''], box: { y: expect.closeTo(all('list')[0]?.box.y ?? 0) } };
  expect(all('list')).toMatchObject([list, list]);
  const boxes = [...all('list'), ...all('text'), ...all('divider')].map(({ box }) => box);
  for (const box of boxes) expect(boxes.filter((other) => other !== box && rectsOverlap(box, other))).toEqual([]);
  expect(content.scale).toBe(1);
});

describe('arrows', () => {
  test('bend around a node in their way', async () => {
    const { all } = await layOut(["const [a, , c] = p.row(['a', 'in the way', 'c']); p.arrow(a, c);"]);
    const samples = all('arrow')[0]?.samples ?? [];
    // Thirty steps along the curve give 31 points, both ends included.
    expect(samples).toHaveLength(31);
    expect(all('node').filter(({ box }) => lineCrosses(samples, box))).toEqual([]);
  });

  test.each([200, 800])('fan out where they meet one item from x = %i', async (x) => {
    const { all } = await layOut([
      `const to = p.node(500, 300, 'to'); for (const y of [290, 310]) p.arrow([${x}, y], to);`,
    ]);
    const [first = 0, second = 0] = all('arrow').map(({ samples }) => samples.at(-1)?.y);
    // The arrows start 20 apart and head for the same centre, so without the fanning their ends
    // would nearly meet. The sign also checks that they don't swap places.
    expect(second - first).toBeGreaterThan(15);
  });

  test('loop over the top of an item that they both leave and reach', async () => {
    const { all } = await layOut(["const state = p.node(500, 300, 'waiting'); p.arrow(state, state);"]);
    // Heights above the node's top edge, positive upward. A loop rises 42 beyond the line between
    // its ends, hence the limit of 40 below.
    const heights = all('arrow').flatMap(({ samples }) => samples.map(({ y }) => 300 - 50.84 / 2 - y));
    expect(Math.min(...heights)).toBeGreaterThan(0);
    expect(Math.max(...heights)).toBeGreaterThan(40);
  });

  test('are left out when they end at something without a place, and so is their highlight', async () => {
    const { geometry } = await layOut(['p.highlight(p.arrow([100, 200], p.divider()));']);
    // The divider has no placement for the arrow to end at, so the arrow gets no geometry, and the
    // highlight then finds no target.
    expect([...geometry.values()].map(({ kind }) => kind)).toEqual(['divider']);
  });
});

test.each([
  [
    'a crowded flow',
    "p.flow(['plan', 'write the code', 'review', 'test', 'ship it', 'watch'], { labels: range(5).map(() => 'spec approved') });",
  ],
  [
    'a looped column',
    "p.flow(['enter email', 'check the inbox', 'click', 'in'], { vertical: true, loop: true, labels: ['a', 'b', 'verified', 'd'] });",
  ],
  [
    'a cycle',
    "p.cycle(range(6).map((i) => ({ label: 'step ' + i, icon: 'sun' })), { labels: range(6).map(() => 'and then') });",
  ],
  ['shapes at the edge', "for (const y of [110, 150, 570]) p.shape('dot', { x: 960, y, label: 'a label' });"],
  ['the fridge example', drawingExamples.find(({ program }) => program.includes('fridge'))?.program ?? ''],
])('in %s, no words lie on other words or on an arrow', async (_name, program) => {
  const { all } = await layOut([program]);
  const labels = [...all('arrow'), ...all('shape')].flatMap(({ label }) => label?.box ?? []);
  const boxes: Rect[] = [...all('node').map(({ box }) => box), ...labels];
  // Guards against passing on an empty drawing, as when no example mentions a fridge and the
  // program is an empty string.
  expect(labels.length).toBeGreaterThan(2);
  for (const box of boxes) {
    expect(boxes.filter((other) => other !== box && rectsOverlap(box, other))).toEqual([]);
    expect(all('arrow').some(({ samples }) => lineCrosses(samples, box))).toBe(false);
  }
});

test('while one item glides, all that stands still keeps the geometry that it had', async () => {
  const { all } = await new DrawingStudio().draw(`
    const p = paper();
    p.node(200, 500, 'glider');
    p.flow(['a', 'b'], { labels: ['then'], y: 200 });
    for (const _ of range(2)) p.text(500, 300, 'crowded');
    p.shape('dot', { x: 700, y: 400, label: 'a dot' });`);
  const items = all('paperItem');
  const [before, after] = [200, 220].map((x) => {
    // Only the glider's entry is rebuilt. The others must stay the same objects, as the test is
    // about reusing what was worked out for them.
    const placed = items.map((entry, index) => (index === 0 ? { ...entry, item: { ...entry.item, x } } : entry));
    return layOutPaper({ items: placed, size: [1000, 600], title: '', measure }).geometry;
  });
  // The glider, two flow nodes and their arrow, two texts and a dot. Without this count, items
  // missing from both layouts would pass as unchanged.
  expect(after?.size).toBe(7);
  // Compares by identity, not by content: an equal but newly built geometry would count as
  // changed.
  expect(items.filter(({ id }) => before?.get(id) !== after?.get(id))).toEqual(items.slice(0, 1));
});

describe('fitting the card', () => {
  // The sides keep 22 free, so a right edge at 1008 moves back 30 to 978, and a width of 1912 is
  // halved to fit 956. A bottom edge at 700 asks for a height of 720. Where the card stops at 650
  // or 600, the content rises to end 16 above its bottom, by 66 or 116.
  test.each([
    ['fits', { x: 500, y: 300, w: 100, h: 100 }, undefined, { x: 0, y: 0, scale: 1 }, 600],
    ['is 30 past the right', { x: 958, y: 300, w: 100, h: 100 }, undefined, { x: -30, y: 0, scale: 1 }, 600],
    ['is twice too wide', { x: 956, y: 300, w: 1912, h: 100 }, undefined, { x: 22, y: 125, scale: 0.5 }, 600],
    ['is low, with room to grow', { x: 500, y: 650, w: 100, h: 100 }, 900, { x: 0, y: 0, scale: 1 }, 720],
    ['is low, with too little room', { x: 500, y: 650, w: 100, h: 100 }, 650, { x: 0, y: -66, scale: 1 }, 650],
    ['is low, with no room', { x: 500, y: 650, w: 100, h: 100 }, undefined, { x: 0, y: -116, scale: 1 }, 600],
  ])('content that %s', async (_name, rect, maximumHeight, content, neededHeight) => {
    expect(await layOut([`p.shape('rect', ${JSON.stringify(rect)});`], maximumHeight)).toMatchObject({
      content,
      neededHeight,
    });
  });

  test('a long title is written smaller rather than cut off', () => {
    const { title } = layOutPaper({ items: [], size: [600, 400], title: 'long '.repeat(14), measure });
    // The 70 characters shrink until the title ends 60 short of the card's right edge at 600.
    expect(title.box.x + title.box.width).toBeCloseTo(540);
  });
});
