/*
 * Holds the drawing limits in place from both sides by running whole programs in a DrawingStudio.
 * Excessive programs must be cut short with a single note, while large but reasonable ones must
 * come through without any. The later tests follow the limits over time: across beats, across
 * turns, and through repeated recolouring of one model. Most numbers are upper bounds on the items
 * of a turn, not exact counts.
 */
import { costlyPrograms } from '@dev/testing/samples/costlyPrograms';
import { DrawingStudio } from '@dev/testing/underTest/drawingStudio';
import { expect, it } from 'vitest';

/**
 * The call is pasted in as source text, so it can use the card `p` and the counter `i`.
 */
const onPaper = (count: number, call: string) => `const p = paper(); range(${count}).forEach((i) => ${call})`;

// The programs ask for far more than the last column allows. The four models want 4 × 9 × 60 =
// 2160 spheres, and at most 1510 items may come out.
it.each<[name: string, program: string, mostItems: number]>([
  ['huge hatched polygons', costlyPrograms.hatching, 12],
  ['long dashed paths', costlyPrograms.dashes, 6],
  ['long tubes', costlyPrograms.tubes, 400],
  ['walls of handwriting', "range(80).forEach((i) => write(700, 10 * i, 'EH'.repeat(30)))", 30],
  ['texts of arrows', onPaper(260, "p.text(500, 300, '→'.repeat(400))"), 5],
  ['texts of one word a row', onPaper(260, "p.text(500, 300, 'a '.repeat(200), { size: 80, width: 80 })"), 10],
  ['arrows full of tokens', onPaper(260, 'p.arrow([0, i], [900, i], { tokens: { count: 8 } })'), 80],
  ['things that are erased at once', onPaper(99, "erase(p.text(500, 300, 'a '.repeat(200)))"), 100],
  ['words in a model', "const s = scene3d(); range(200).forEach((i) => s.text('word ' + i))", 160],
  [
    'four full models',
    'range(4).forEach((i) => { const s = scene3d({ at: { x: 340 * i, y: 100, w: 330, h: 330 } }); range(9).forEach(() => s.sphere(0.3, { copies: { count: 60 } })); })',
    1510,
  ],
  ['a chain of groups', 'const s = scene3d(); range(99).reduce((parent) => s.group({ parent }), s.group())', 100],
])('leaves out, with a note, what is too much of %s', async (_name, program, mostItems) => {
  const { items, notes } = await new DrawingStudio().draw(program);
  // What fits must still be drawn; refusing the whole program would fail here.
  expect(items.length).toBeGreaterThan(2);
  expect(items.length).toBeLessThanOrEqual(mostItems);
  // Anchored at both ends, with one reason and one summary, so hundreds of dropped items may not
  // bring hundreds of notes.
  expect(notes).toMatch(/^[^;]*(too much ink|too detailed|at most 40 deep)[^;]*; [\w ]+ left out$/);
});

// The spheres come to 14 × 64 = 896 parts, which is still within bounds.
it.each([
  'range(80).forEach((i) => line(0, 10 * i, 1440, 10 * i, { dashed: true }))',
  onPaper(260, "p.node(4 * i, 300, 'step number ' + i, { icon: 'gear' })"),
  onPaper(150, 'p.arrow([100, 4 * i], [300, 300], { dashed: true })'),
  onPaper(30, "p.text(500, 20 * i, 'a few plain words '.repeat(22))"),
  onPaper(20, "p.shape('curve', { points: range(300).map((x) => [3 * x, 300 + 200 * Math.sin(i + x / 20)]) })"),
  'const s = scene3d(); range(14).forEach((y) => s.sphere(0.1, { pos: [0, y, 0], copies: { count: 64 } }))',
])('draws all of a drawing that is only large: %s', async (program) => {
  expect((await new DrawingStudio().draw(program)).notes).toBe('');
});

// The cells add up to 640 over ten beats with 64 up at a time. The bars grow from 5 to 50, because
// `step` is raised before the picture is made.
it.each([
  ['a board of cells', "range(64).map((i) => p.shape('rect', { x: 15 * i, y: 300, w: 12, h: 12 }))"],
  ['shaded bars', "range(5 * step).map((i) => p.shape('rect', { x: 12 * i, y: 300, w: 12, h: 300, fill: 'hatch' }))"],
])('loses nothing of %s, erased and drawn anew in each of ten beats', async (_name, picture) => {
  const beat = `say('next.');\nshown.forEach((each) => erase(each)); step++; shown = ${picture};\n`;
  const { all, notes } = await new DrawingStudio().draw(
    `const p = paper(); let shown = []; let step = 0;\n${beat.repeat(10)}`,
  );
  expect(notes).toBe('');
  // A hatchGap appears when hatching is widened to save lines, so none may be set here.
  expect(all('paperItem').filter(({ item }) => item.kind === 'shape' && item.hatchGap)).toEqual([]);
});

it('counts what earlier turns left up, until it is gone', async () => {
  const studio = new DrawingStudio();
  await studio.draw(costlyPrograms.dashes);
  // The same program now yields no marks, as those of the first turn still count. After
  // startOver() it draws again.
  expect((await studio.draw(costlyPrograms.dashes)).all('mark')).toEqual([]);
  expect((await studio.draw(`startOver(); ${costlyPrograms.dashes}`)).all('mark')).not.toEqual([]);
});

it('hatches as usual until the lines run out, and more widely from there on', async () => {
  const { all, notes } = await new DrawingStudio().draw(
    onPaper(260, "p.shape('rect', { x: 500, y: 300, w: 900, h: 500, fill: 'hatch' })"),
  );
  const gaps = all('paperItem').map(({ item }) => item.kind === 'shape' && item.hatchGap);
  // All 260 rectangles are kept without a note. The one at index 20 still has the usual hatching,
  // while by index 40 the gap has grown.
  expect([notes, gaps.length, gaps[0], gaps[20]]).toEqual(['', 260, undefined, undefined]);
  expect(gaps[40]).toBeGreaterThan(100);
});

it('bounds the recolours of a whole model over all the beats of a turn', async () => {
  // The boxes share one colour, so each call repaints all 100. Three beats of 40 calls ask for
  // 12000 recolours, well above the bound below.
  const flood = "say('again');\nrange(40).forEach((i) => recolor(s, i % 2 ? 'red' : 'blue'));\n";
  const { items, notes } = await new DrawingStudio().draw(
    `const s = scene3d(); range(100).forEach(() => s.box(1, { color: 'red' }));\n${flood.repeat(3)}`,
  );
  expect(items.length).toBeLessThan(8200);
  expect(notes).toMatch(/the rest was left out/);
});
