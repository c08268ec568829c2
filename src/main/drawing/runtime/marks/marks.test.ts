/*
 * Runs small drawing programs through `DrawingStudio` and checks the marks and notes that come
 * out. The first table pins placement number by number, the second pins the note left when a
 * target can't be used. The remaining tests cover scaling and tone, words kept clear of an earlier
 * turn's, and the cap on marks. The expected numbers follow from the item table below and from the
 * gaps and text widths used in placing, so a change to either moves them.
 */
import { DrawingStudio, drawingScreen } from '@dev/testing/underTest/drawingStudio';
import { describe, expect, it } from 'vitest';

/**
 * Positions matter here: 'Neighbour' starts 10 right of 'Save', which spoils the right side for a
 * pill, and 'Edge' lies too near the left border for a badge. 'Save as…' comes first but merely
 * contains "save", so `circle('save')` shows that an exact text wins.
 */
const items = [
  { id: 1, text: 'Save as…', x: 100, y: 100, w: 30, h: 20 },
  { id: 2, text: 'Save', x: 300, y: 100, w: 40, h: 20 },
  { id: 3, text: 'if a <= b', x: 100, y: 400, w: 180, h: 20 },
  { id: 4, text: 'Edge', x: 5, y: 600, w: 40, h: 20 },
  { id: 5, text: 'Neighbour', x: 350, y: 100, w: 100, h: 20 },
];
const near = (value: number) => expect.closeTo(value, 2);
/**
 * A fresh studio for each program, so no words from another row can push a mark aside.
 */
const draw = (program: string) => new DrawingStudio(drawingScreen(1440, 900, { items })).draw(program);

describe('a mark', () => {
  // Worked example for `pill('#2', 'ab')`: the pill is 2 × 13 × 0.55 + 22 = 36.3 wide. On the
  // right it would cover 36.3 × 20 = 726 of 'Neighbour', so it goes left, to 300 − 12 − 18.15 =
  // 269.85.
  it.each<[string, ...object[]]>([
    [`circle(' # 1 ')`, { kind: 'circle', x: 115, y: 110, r: 27 }],
    [`circle('save')`, { kind: 'box', x: near(282.8), y: 93, w: near(74.4), h: 34, r: 17 }],
    ['circle({ x: 50, y: 50, width: 200, height: 80 }, { r: 2 })', { kind: 'box', x: 40, w: 220, r: 16 }],
    ['circle({ x: 50, y: 50, w: 300, h: 30 })', { kind: 'box', x: 44, h: 42, r: 10 }],
    ['circle([100, 200])', { kind: 'circle', x: 100, y: 200, r: 12 }],
    ['box(10, 20, undefined, 30, { r: 99 })', { kind: 'box', x: 10, y: 20, w: 80, h: 30, r: 15 }],
    [`box(highlight('#2'), { pad: 0 })`, { kind: 'highlight', x: 296, y: 97, w: 48, h: 26 }, { x: 300, w: 40 }],
    [`underline(find('<=', 3))`, { kind: 'underline', x: 200, y: 423, w: 40 }],
    [`region('#2', { label: 'here' })`, { kind: 'region', x: 290, y: 90, w: 60, h: 40, label: 'here' }],
    ['arrow(1, 2, 30)', { kind: 'arrow', x1: near(136), y1: 110, x2: near(294), y2: 110 }],
    ['arrow(1, 2, 3, 4)', { kind: 'arrow', x1: 1, y1: 2, x2: 3, y2: 4 }],
    [`arrow('#2')`, { kind: 'arrow', x1: 190, y1: 159.5 }],
    [`arrow('#2', { length: 5000 })`, { x1: -4680, y1: 190 }],
    ['line(1, 2, 3, 4); line(1, 2, 3)', { kind: 'line', x2: 3, y2: 4 }],
    [
      `path([[1, 2], 'x', { x: 3, y: 4 }], { closed: 1 }); path([[1, 2]])`,
      {
        points: [
          [1, 2],
          [3, 4],
        ],
        closed: true,
      },
    ],
    [`badge('#4'); badge(70, 70, 12345)`, { kind: 'badge', x: 14, y: 610, text: '1' }, { text: '123' }],
    [`pill('<=', 'ab')`, { kind: 'pill', x: near(310.15), y: 410 }],
    [`pill('#2', 'ab')`, { x: near(269.85), y: 110 }],
    [`pill([1430, 500], 'ab')`, { x: near(1399.85) }],
    [`circle(700, 500, 20, { label: 'ab', side: 'below' })`, { kind: 'circle' }, { kind: 'pill', x: 700, y: 545 }],
    [`text('#3', 'ab', { align: 'left', size: 'huge' })`, { x: near(311.8), align: 'center', size: 'normal' }],
    [`write(700, 500, 'hi', { size: 500, align: 'left' })`, { kind: 'write', size: 220, align: 'left' }],
    [`write(700, 500, 'José')`, { text: 'Jose\u0301' }],
    [`badge(9, 9, '  '); text(9, 9); circle({})`],
  ])('is placed by %s', async (program, ...marks) => {
    const { all, notes } = await draw(program);
    // The arrays must match in length too, so a row lists every mark its program makes, and the
    // last row, which lists none, proves that nothing is drawn.
    expect(all('mark').map((item) => item.mark)).toMatchObject(marks);
    expect(notes).toBe('');
  });

  it.each([
    [`circle('#99')`, "there's no screen item #99"],
    ['item(12345)', "there's no screen item 12345"],
    [`box('Quit')`, 'nothing on screen reads "quit"'],
    [`find('edge', 1)`, 'nothing on screen reads "edge"'],
    [`arrow('#1', { kind: 'paperItem', x: 1, y: 1 })`, 'use p.highlight(h) for things on the paper'],
    [`highlight({ kind: 'paperItem', x: 1, y: 1 })`, 'use p.highlight(h) for things on the paper'],
  ])('is left out of %s with a note', async (program, notes) => {
    // Nothing may be drawn beside the note. `find('edge', 1)` fails although item 4 reads 'Edge',
    // because the search is kept to item 1.
    expect(await draw(program)).toMatchObject({ items: [], notes });
  });

  it('is scaled to the display, and takes the tone of the screenshot under it', async () => {
    const screen = drawingScreen(1200, 1100, {
      screenshotWidth: 1000,
      screenshotHeight: 1000,
      toneAt(rect) {
        // The second circle lies beyond 500, so its tone can't be read; it must still be drawn, as
        // 'dark'.
        if (rect.x > 500) throw new Error('unreadable');
        return rect.x < 80 ? 'light' : 'dark';
      },
    });
    // The display is 1.2 times the screenshot's width and 1.1 times its height. Centres scale by
    // axis, radii by the mean, 1.15.
    const { items } = await new DrawingStudio(screen).draw('circle(100, 100); circle(1e9, 0, -5, { dashed: 1 })');
    expect(items).toMatchObject([
      { mark: { x: 120, y: near(110), r: near(32.2) }, tone: 'light', dashed: false },
      { mark: { x: 24_000, r: near(1.15) }, tone: 'dark', dashed: true },
    ]);
  });

  it('steps off the words of an earlier turn', async () => {
    const studio = new DrawingStudio();
    await studio.draw(`pill(200, 100, 'abc')`);
    // The first pill ends at 100 + 13 = 113. The second keeps a gap of 12 below it, so its centre
    // is 113 + 12 + 13 = 138.
    expect((await studio.draw(`pill(200, 101, 'abc')`)).items).toMatchObject([{ mark: { x: 200, y: 138 } }]);
  });

  it('is refused while 80 are up, and taken again after an erase', async () => {
    const { all, notes } = await draw('const marks = range(81).map((n) => circle(n, n)); erase(marks[0]); box(1, 1)');
    // `all` still holds the erased circle, so index 79 is the 80th circle; the 81st was refused,
    // and the box follows directly.
    expect(all('mark').slice(79)).toMatchObject([{ mark: { x: 79 } }, { mark: { kind: 'box' } }]);
    expect(notes).toBe('too many marks on screen; some were left out');
  });
});
