/*
 * Runs short pieces of drawing code through a DrawingStudio and checks the scenes and parts that
 * come out, along with the notes sent back. The cases cover where a scene is placed, the limits on
 * scenes and parts, and recolouring a glowing part. Where a rule spans turns, one studio draws
 * more than once.
 */
import { inflateRect, intersectRects } from '@common/geometry/rect';
import { DrawingStudio, drawingScreen } from '@dev/testing/underTest/drawingStudio';
import { expect, test } from 'vitest';

test('a scene with no place gets a card of its own, sent ahead of it', async () => {
  const { items, all } = await new DrawingStudio().draw("scene3d({ title: 'a pump' })");
  const [card] = all('paper');
  const [scene] = all('scene');
  expect(items).toMatchObject([{ title: 'a pump' }, { type: 'scene', paperId: card?.id }]);
  // Cutting the scene down to the card less 16 on every side must change nothing, which proves
  // that it lies wholly inside that margin.
  expect(card && scene && intersectRects(inflateRect(card.rect, -16), scene.rect)).toEqual(scene?.rect);
});

test('a free scene is clamped in screenshot pixels, scaled to points and told its backdrop', async () => {
  const screen = drawingScreen(1440, 900, { screenshotWidth: 720, screenshotHeight: 450, toneAt: () => 'dark' });
  // The scale is 1440 / 720 = 2. The width of 20 is first raised to 80 and then doubled to 160;
  // clamping after the scaling would give another result.
  const { items } = await new DrawingStudio(screen).draw('scene3d({ at: { x: 100, y: 50, w: 20, h: 300 } })');
  expect(items).toMatchObject([{ rect: { x: 200, y: 100, width: 160, height: 600 }, tone: 'dark' }]);
});

test('a scene on a dragged card is planned without the drag, which the overlay adds', async () => {
  const placeAfterDrag = async (dx: number) => {
    const studio = new DrawingStudio();
    const [card] = (await studio.draw("paper({ title: 'a card' })")).all('paper');
    studio.director.userMoved(card?.id ?? '', dx, 0, false);
    return (await studio.draw("scene3d({ at: get('paper') })")).all('scene');
  };
  const dragged = await placeAfterDrag(150);
  expect(dragged).toMatchObject([{ paperId: 'd1.p1' }]);
  // The same steps with a drag of 0 serve as the yardstick, so the test needs no fixed
  // coordinates.
  expect(dragged).toEqual(await placeAfterDrag(0));
});

// The third case leaves no scene standing, so it passes only if the limit counts what the turn has
// made, not just what is still drawn.
test.each([
  ['free', 'scene3d({ at: { x: i, y: 0 } })'],
  ['on cards that give way', 'scene3d()'],
  ['erased at once', 'erase(scene3d({ at: { x: i, y: 0 } }))'],
])('a flood of scenes, %s, stops at four', async (_, code) => {
  const { all, notes } = await new DrawingStudio().draw(`for (let i = 0; i < 40; i++) ${code}`);
  expect(new Set(all('scene').map(({ id }) => id)).size).toBe(4);
  expect(notes).toContain('only 4 3D scenes');
});

test('scenes of earlier turns count until they are cleared', async () => {
  const studio = new DrawingStudio();
  await studio.draw('for (const x of range(4)) scene3d({ at: { x, y: 0 } })');
  // The four scenes of the turn before fill the limit, and only startOver makes room again.
  expect((await studio.draw('scene3d()')).all('scene')).toEqual([]);
  expect((await studio.draw('startOver(); scene3d()')).all('scene')).toHaveLength(1);
});

test('a full scene takes no more parts, while another does, though not under a parent of the first', async () => {
  const { all, notes } = await new DrawingStudio().draw(`const full = scene3d(), other = scene3d();
    const boxes = range(901).map(() => full.box());
    other.sphere(1, { parent: boxes[0] });`);
  // 900 of the 901 boxes plus the sphere in the other scene.
  expect(all('part')).toHaveLength(901);
  expect(all('part').at(-1)?.part).toSatisfy((part) => part.shape === 'sphere' && part.parent === undefined);
  // An exact match: the refused box gives this one note, and the dropped parent gives none.
  expect(notes).toBe('the 3D scene holds 900 parts; the rest were left out');
});

test.each([
  ['light', 1, ''],
  ['dark', 0, expect.stringMatching(/^a glowing part keeps its colour/)],
] as const)('a glow over a %s screen takes %i new colours', async (tone, count, notes) => {
  const studio = new DrawingStudio(drawingScreen(1440, 900, { toneAt: () => tone }));
  await studio.draw("const lamp = scene3d({ at: screen.free }).sphere(1, { material: 'glow' })");
  // A second turn, so the lamp is found on the board by the name it had in the first.
  const drawn = await studio.draw("recolor(get('lamp'), 'red')");
  expect([drawn.all('recolor').length, drawn.notes]).toEqual([count, notes]);
});
