/*
 * Runs short drawing programs through a `DrawingStudio` and checks the 3D parts, moves and motions
 * that come out. `build` puts a scene named `s` in front of the code and sorts the drawn ops into
 * parts, labels and motions, beside what the studio returned. The tests go from single parts and
 * their copies, through `animate` and `move`, to kits such as gears and molecules. Part rotations
 * are in degrees, so `axisOf` converts them before directions are compared.
 */
import type { ScenePart } from '@common/drawing/scenePart';
import { DrawingStudio } from '@dev/testing/underTest/drawingStudio';
import { Euler, MathUtils, Vector3 } from 'three';
import { describe, expect, test } from 'vitest';

async function build(code: string) {
  const drawn = await new DrawingStudio().draw(`const s = scene3d();\n${code}`);
  const parts = drawn.all('part').map(({ part }) => part);
  // A part with no label adds nothing, so indexes into `labels` don't match those into `parts`.
  const labels = parts.flatMap(({ label }) => label ?? []);
  return { ...drawn, parts, labels, motions: drawn.all('animate').map(({ motion }) => motion) };
}

/**
 * Turned positions come from sines and cosines, so a quarter turn can leave about 6e-17 where 0 is
 * meant.
 */
const near = (values: readonly number[]) => values.map((value) => expect.closeTo(value, 5));

/** Where the part's own y axis points, worked out as the overlay does. */
function axisOf({ rotation: [x, y, z] }: ScenePart): Vector3 {
  const { degToRad } = MathUtils;
  // `Euler` uses the order XYZ by default, the same Rx · Ry · Rz that `rotationTurnedAbout` solves
  // for.
  return new Vector3(0, 1, 0).applyEuler(new Euler(degToRad(x), degToRad(y), degToRad(z)));
}

describe('parts', () => {
  // Sizes out of range are pulled in: 900 becomes 200, an arc of 900 becomes 360, and the
  // capsule's 0.6 is raised to 1, twice its 0.5. An unknown material falls back to matte. The rod
  // lies at the midpoint of its ends and ignores `rot`.
  test.each<[string, Partial<ScenePart>]>([
    ['s.box()', { size: [1, 1, 1], position: [0, 0, 0], color: '#f6c33c', material: 'matte' }],
    ['s.sphere([0.3, 0.1], { color: "Navy " })', { size: [0.3, 0.1, 0.3], color: '#22396e' }],
    ['s.ring([1, 0.4], { color: "123" })', { size: [0.4, 1], color: '#f6c33c' }],
    ['s.box(1, { color: "brass", material: "metal" })', { color: '#b8bdc6' }],
    ['s.ring(2)', { size: [1.4, 2] }],
    ['s.capsule([0.5, 0.6], { material: "velvet" })', { size: [0.5, 1], material: 'matte' }],
    ['s.cylinder(900, { rot: [0, 45, 0], axis: "z" })', { size: [200, 200], rotation: [90, 45, 0] }],
    ['s.torus(1, { arc: 900, material: "copper" })', { size: [1, 0.25], arc: 360, color: '#b87333' }],
    ['s.extrude([[0, 0], [1, 0], [0, 1]], 0.5)', { depth: 0.5 }],
    ['s.extrude([[0, 0], [1, 0], [0, 1]], { depth: 0.5 })', { depth: 0.5 }],
    [
      's.rod([0, 0, 0], [0, 0, 2], { rot: 9, round: true })',
      { shape: 'capsule', position: [0, 0, 1], rotation: [0, 0, 0] },
    ],
    ['s.label(s.text("hi"), "there")', { text: 'hi', label: 'there' }],
    ['s.group({ copies: { count: 3 } })', { shape: 'group' }],
  ])('%s', async (code, expected) => {
    // The array demands exactly one part, but fields that a row leaves out are not compared.
    expect((await build(code)).parts).toMatchObject([expected]);
  });

  // The empty notes in the last row mean that a rod of no length, an empty gear list and a number
  // as the orbiting body are skipped silently.
  test.each([
    ['s.tube([[0, 0, 0], "x"])', 's.tube needs at least two points'],
    ['s.lathe([[1, 0]])', 's.lathe needs a profile of [radius, y] points'],
    ['s.extrude([[0, 0], [1, 1]])', 's.extrude needs an outline of at least three [x, y] points'],
    ['s.molecule("c6h6")', "s.molecule doesn't know c6h6; give {atoms, bonds}"],
    ['s.rod([1, 1, 1], [1, 1, 1]); s.gears([]); s.orbit([0, 0, 0], 7)', ''],
  ])('%s makes nothing', async (code, notes) => {
    expect(await build(code)).toMatchObject({ parts: [], notes });
  });

  test('copies share a colour and each take a place in the palette', async () => {
    const { parts } = await build('s.box(1, { copies: { count: 4, step: [2, 0, 0] } }); s.box()');
    expect(parts.map(({ position }) => position[0])).toEqual([0, 2, 4, 6, 0]);
    expect(parts.map(({ color }) => color)).toEqual([...Array(4).fill('#f6c33c'), '#f08a2c']);
  });

  test('a smaller arc ends on a copy, and a mirror reverses the other two turns', async () => {
    const fan = await build('s.box(1, { pos: [1, 0, 0], around: { count: 3, arc: 180 } })');
    // Three copies over 180 degrees leave two gaps, so the step is 180 / 2 = 90. Round a full
    // circle it is 360 / count, or the last copy would land on the first.
    expect(fan.parts.map(({ rotation }) => rotation[1])).toEqual([0, 90, 180]);
    expect(fan.parts[1]?.position).toEqual(near([0, 0, -1]));
    const pair = await build('s.box(1, { pos: [0.5, 1, 0], rot: [10, 20, 30], mirror: "x" })');
    expect(pair.parts[1]).toMatchObject({ position: [-0.5, 1, 0], rotation: [10, -20, -30] });
  });

  test.each(['x', 'y', 'z'])('copies round %s keep their lean to that axis', async (axis) => {
    const { parts } = await build(`s.cone(1, { rot: [70, 20, -35], around: { count: 4, axis: '${axis}' } })`);
    const about = new Vector3(Number(axis === 'x'), Number(axis === 'y'), Number(axis === 'z'));
    // Copy number `index` was turned by that many quarter turns, so turning its axis back must
    // give the first copy's. Merely adding degrees to the y or z angle would fail here, because
    // the 70 about x comes before them.
    const turnedBack = parts.map((part, index) =>
      axisOf(part)
        .applyAxisAngle(about, (-index * Math.PI) / 2)
        .toArray(),
    );
    expect(turnedBack).toEqual(Array(4).fill(near(turnedBack[0] ?? [])));
  });

  test("a rod's ends go with its copies", async () => {
    const { parts } = await build(
      's.rod([1, 0, 0], [2, 1, 0], { around: { count: 4 } }); s.rod([1, 0, 0], [2, 1, 0], { mirror: "x" })',
    );
    // A quarter turn about y takes [x, y, z] to [z, y, -x], so [2, 1, 0] becomes [0, 1, -2].
    expect(parts[1]?.ends?.flat()).toEqual(near([0, 0, -1, 0, 1, -2]));
    // Indexes 0 to 3 are the turned rods, 4 is the second rod and 5 its image.
    expect(parts[5]?.ends?.flat()).toEqual(near([-1, 0, 0, -2, 1, 0]));
  });

  // A lathe profile holds radii, and its shape is symmetric about the y axis, so its points stay
  // as they are.
  test.each([
    ['s.tube([[1, 0, 2], [3, 4, 5]], { mirror: "x" })', [-1, 0, 2, -3, 4, 5]],
    ['s.extrude([[1, 0], [2, 0], [1, 3]], 0.1, { mirror: "x" })', [-1, 0, -2, 0, -1, 3]],
    ['s.lathe([[1, 0], [2, 3]], { mirror: "x" })', [1, 0, 2, 3]],
  ])('the image of %s is its mirror image', async (code, points) => {
    expect((await build(code)).parts[1]?.points?.flat()).toEqual(points);
  });

  test('a part that is reached by its name keeps its depth', async () => {
    const { parts, all, motions } = await build(`const hub = keep('hub', s.box(1, { pos: [1, 2, 3] }));
      const ball = s.sphere(1, { pos: get('hub') });
      move(ball, { to: get('hub') }); animate(ball, { orbit: { center: get('hub') } })`);
    // Reading only the handle's `x` and `y` would give [1, 2, 0], since `vec3` fills a missing z
    // from its fallback.
    expect([parts[1]?.position, all('move')[0]?.to, motions[0]?.orbit?.center]).toEqual(Array(3).fill([1, 2, 3]));
  });
});

describe('motions', () => {
  // Speeds and amounts are limited too: a spin of 9 becomes 5 and a pulse of -1 becomes 0. Swing
  // degrees come out in radians, and an axis of length 0 falls back to y.
  test.each<[string, object]>([
    ['{ spin: true }', { spin: { axis: [0, 1, 0], speed: 0.25 } }],
    ['{ spin: 9, axis: "X" }', { spin: { axis: [1, 0, 0], speed: 5 } }],
    ['{ swing: { degrees: 90 } }', { swing: { axis: [0, 0, 1], amount: Math.PI / 2, period: 1.6, phase: 0 } }],
    ['{ pulse: { amount: -1 }, bob: true }', { pulse: { amount: 0, period: 1.2 }, bob: { amount: 0.08, period: 2.4 } }],
    [
      '{ orbit: { center: s.box(1, { pos: [1, 2, 3] }), axis: [0, 0, 0] } }',
      { orbit: { center: [1, 2, 3], axis: [0, 1, 0], speed: 0.1 } },
    ],
  ])('animate with %s', async (options, motion) => {
    expect((await build(`animate(s.box(), ${options})`)).motions).toEqual([motion]);
  });

  test.each([
    ['animate(s.box(), { wobble: true })', 'animate takes spin, orbit, oscillate, swing, pulse or bob'],
    ['animate(s, { spin: true })', 'animate works on 3D parts'],
    ['move(s, { by: [1, 0, 0] })', 'move works on 3D parts and things on the paper'],
    ['animate(s.piston().piston, { spin: true })', expect.stringContaining('the engine already moves its piston')],
  ])('%s is refused', async (code, notes) => {
    expect((await build(code)).notes).toEqual(notes);
  });

  test('each move starts where the last one ended, while the part is still sent as it was built', async () => {
    const { all, parts } = await build(`const b = s.box(1, { pos: [0, 0, 5] });
      move(b, { by: [0, 1, 0], secs: 30 }); move(b, { by: [0, 1, 0] }); move(b, { to: { x: 1, y: 2 } });
      move(paper({ title: 'card' }).node(100, 200, 'a'), { by: [10, 20] });`);
    expect(parts[0]?.position).toEqual([0, 0, 5]);
    // The y values add up, 0 + 1 + 1, and the third move names no z, so it keeps the 5. The 30
    // seconds are cut to 20.
    expect(all('move')).toMatchObject([
      { to: [0, 1, 5], secs: 20 },
      { to: [0, 2, 5] },
      { to: [1, 2, 5] },
      { to: [110, 220] },
    ]);
  });
});

describe('kits', () => {
  test('gears mesh, and turn against each other at the ratio of their teeth', async () => {
    const { parts, motions } = await build('s.gears([12, 24])');
    const [, second] = parts.filter(({ shape }) => shape === 'group');
    const firstToothOfSecond = parts.at(-24);
    expect(second?.position[0]).toBeCloseTo(1.62);
    // The second gear's 24 teeth are the last parts, 15 degrees apart. Its first tooth faces the
    // first gear, half a step or 7.5 degrees off, so that it meets a gap.
    expect(firstToothOfSecond?.rotation[1]).toBeCloseTo(-180 + 7.5);
    expect(motions.map(({ spin }) => spin?.speed)).toEqual([0.12, -0.06]);
  });

  test('a molecule rests above the floor, with a rod for each order of a bond', async () => {
    const { parts, labels } = await build('s.molecule("co2")');
    expect(parts[0]?.position[1]).toBeCloseTo(0.43);
    // Two double bonds make four rods, in pairs 0.09 above and below the line of the atoms.
    expect(parts.filter(({ ends }) => ends).map(({ position }) => position[1])).toEqual(
      near([-0.09, 0.09, 0.09, -0.09]),
    );
    expect(labels).toEqual(['carbon', 'oxygen']);
    expect((await build('s.molecule("CO2", { labels: false })')).labels).toEqual([]);
  });

  // The lattice sums are atoms and bars after one further part: 5³ + 4³ = 189 atoms for bcc, and 3
  // · 5 · 5 · 4 = 300 edges.
  test.each([
    ['s.lattice("nacl", 2)', 1 + 8 + 12, ['sodium', 'chloride']],
    ['s.lattice("bcc", 5)', 1 + 189 + 300, []],
    ['s.dna()', 1 + 2 + 24, ['sugar-phosphate backbone', 'base pair']],
    ['s.rocket({ stages: 1, fins: 0, flames: false })', 11, ['engine bells', 'propellant tanks', 'payload fairing']],
  ])('%s has all its parts', async (code, count, labels) => {
    const built = await build(code);
    expect([built.parts.length, built.labels]).toEqual([count, labels]);
  });

  // Half the length of 2 is 1, so one unit vector serves as both the outer part's centre and its
  // direction.
  test.each([
    ['undefined', [0, -1, 0]],
    ['"x"', [-1, 0, 0]],
    ['"z"', [0, 0, -1]],
    ['[0.6, 0.48, 0.64]', [-0.6, -0.48, -0.64]],
  ])('a flame with the axis %s points straight out of its mouth', async (axis, direction) => {
    const [root, outer] = (await build(`s.flame({ axis: ${axis}, length: 2 })`)).parts;
    expect(root?.rotation).toEqual([0, 0, 0]);
    expect(outer?.position).toEqual(near(direction));
    expect(outer && axisOf(outer).toArray()).toEqual(near(direction));
  });

  test('a tilted orbit runs along its ring, and a body that is already up is moved onto it', async () => {
    // The `say` comes before the orbit, so the moon has already been sent and needs a move of 0
    // seconds to its start, [2 cos 30°, -2 sin 30°, 0].
    const { parts, motions, all } = await build(`const moon = s.sphere(0.1);
say('it goes round.');
s.orbit([0, 0, 0], moon, { radius: 2, tilt: 30 });`);
    const [, ring] = parts;
    expect(all('move')).toMatchObject([{ secs: 0, to: near([Math.sqrt(3), -1, 0]) }]);
    // The ring's own y axis is the normal of its plane. If it differed from the motion's axis, the
    // moon would leave the ring.
    expect(ring && axisOf(ring).toArray()).toEqual(near(motions[0]?.orbit?.axis ?? []));
  });
});
