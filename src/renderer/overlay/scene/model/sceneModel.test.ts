/*
 * Runs `SceneModel` at chosen moments and checks where parts stand, what they wear and how much
 * they cost, with no renderer involved. Most tests build a model through `revealed`, which reveals
 * all parts at the same moment, and then read world positions through `pointAt` or materials
 * through `views`. Time is just a number passed to `step`, so nothing waits for a clock.
 */
import type { PartMotion, ScenePart } from '@common/drawing/scenePart';
import { sum } from '@common/numbers';
import { recordingCanvas } from '@dev/testing/fakes/recordingCanvas';
import { type Object3D, OrthographicCamera, Vector3 } from 'three';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { frameInfo } from '../frameInfo';
import { emptyEffects, type SceneEffects } from '../sceneEffects';
import { ExtentMeter } from './modelExtent';
import { geometryFor } from './partGeometry';
import type { PartItem } from './partView';
import { SceneModel } from './sceneModel';

const revealMs = 1000;
/**
 * Well after the pop-in, which ends 300 ms after the reveal, so parts stand at full size and
 * without any drop.
 */
const builtMs = 2000;
const near = (values: number[]) => values.map((value) => expect.closeTo(value, 2));

/**
 * With its empty size the box reaches 0.5 from its centre in each direction, which the expected
 * extents below count on.
 */
function part(id: string, changes: Partial<ScenePart> = {}): PartItem {
  const box: ScenePart = {
    shape: 'box',
    size: [],
    position: [0, 0, 0],
    rotation: [0, 0, 0],
    color: 'red',
    material: 'matte',
  };
  return { type: 'part', id, sceneId: 'scene', part: { ...box, ...changes } };
}

function revealed(
  parts: PartItem[],
  effects: Partial<SceneEffects> = {},
  { isReducedMotion = false, isOnPaper = true } = {},
) {
  const model = new SceneModel({ environment: null, isOnPaper }, isReducedMotion);
  const reveals = new Map(parts.map(({ id }) => [id, { startMs: revealMs, durationMs: 0 }]));
  model.update(parts, reveals, new Map(), { ...emptyEffects, ...effects });
  // Poses the whole model, not just the part asked for, so a node fetched earlier moves along with
  // each later call. Read its position before asking for another moment.
  const nodeAt = (now: number, id: string): Object3D => {
    model.step(now, 1);
    return model.views.get(id)?.node ?? expect.unreachable(`no part ${id}`);
  };
  const pointAt = (now: number, id: string, y = 0) =>
    nodeAt(now, id)
      .localToWorld(new Vector3(0, y, 0))
      .toArray();
  return { model, reveals, nodeAt, pointAt };
}

describe('building', () => {
  test('a part waits unseen, pops in as the active one, and then lets the loop rest', () => {
    const { model, nodeAt } = revealed([part('a')]);
    // At 1191 ms the pop is 191/300 = 0.637 done, and `popScale` gives 1 - 0.106 + 0.158 = 1.053,
    // close to its largest overshoot. The scale sits on the pivot, which is the node's parent.
    const steps = [500, 1191, builtMs].map((now) => {
      const { isMoving, active } = model.step(now, 1);
      return [isMoving, active?.item.id, nodeAt(now, 'a').parent?.scale.x];
    });
    expect(steps).toEqual([
      [true, undefined, 0.0001],
      [true, 'a', expect.closeTo(1.053, 2)],
      [false, undefined, 1],
    ]);
  });

  test('planned parts and whole orbits are framed; a fading part is not', () => {
    const { model } = revealed([]);
    const parts = [
      part('planned', { position: [0, 5, 0] }),
      part('fading', { position: [0, -9, 0] }),
      part('moon', { position: [3, 0, 0] }),
    ];
    const motion: PartMotion = { orbit: { center: [0, 0, 0], axis: [0, 1, 0], speed: 1 } };
    model.update(parts, new Map(), new Map([['fading', 0]]), {
      ...emptyEffects,
      motions: [{ target: 'moon', motion, startMs: 0 }],
    });
    const box = model.measure()?.frameBox;
    // The planned box reaches up to 5 + 0.5. The moon circles at distance 3 and adds its own 0.5,
    // hence 3.5 on both x and z. Had the fading part counted, the lowest y would be -9.5.
    expect([box?.min.toArray(), box?.max.toArray()]).toEqual([near([-3.5, -0.5, -3.5]), near([3.5, 5.5, 3.5])]);
  });

  test('a group is framed wherever its moves will take it, until they are over', () => {
    const moves = [
      { target: 'lid', to: [0, 6, 0], secs: 1, startMs: 3000 },
      { target: 'lid', to: [0, 2, 0], secs: 1, startMs: 5000 },
    ];
    const { model, pointAt } = revealed([part('lid', { shape: 'group' }), part('knob', { parent: 'lid' })], { moves });
    const topAt = (now: number) => {
      model.step(now, 1);
      return model.measure()?.frameBox.max.y;
    };
    // While both moves lie ahead, the higher one sets the top: 6 plus half the knob. By 7000 both
    // are over, the second at 6000, and only the resting place at 2 counts. `measure` judges this
    // by the time of the last `step`.
    expect([builtMs, 7000].map(topAt)).toEqual(near([6.5, 2.5]));
    expect(pointAt(3500, 'knob')).toEqual([0, 3, 0]);
  });

  test('a child listed before its parent hangs from it, also after the parent is rebuilt', () => {
    const child = part('child', { parent: 'arm', position: [1, 0, 0] });
    const { model, reveals, pointAt } = revealed([child, part('arm', { position: [0, 2, 0] })]);
    expect(pointAt(builtMs, 'child')).toEqual([1, 2, 0]);
    // The child is the same object as before, so its view is kept, while the new arm item gets a
    // new view. The child must therefore move to the new node, and the old arm must leave the
    // root.
    model.update([child, part('arm', { position: [0, 3, 0] })], reveals, new Map(), emptyEffects);
    expect(pointAt(builtMs, 'child')).toEqual([1, 3, 0]);
    expect(model.root.children).toHaveLength(1);
  });

  // Each corner is half the full extent, since the shapes are centred. A capsule's second size
  // includes its round ends, and the torus and the ring lie flat, with y as their thin direction.
  test.each<[Partial<ScenePart>, number[]]>([
    [{ shape: 'wedge', size: [1, 2, 3] }, [0.5, 1, 1.5]],
    [{ shape: 'capsule', size: [0.2, 1] }, [0.2, 0.5, 0.2]],
    [{ shape: 'cylinder', size: [1, 4] }, [1, 2, 1]],
    [{ shape: 'torus', size: [1, 0.25], arc: 180 }, [1.25, 0.25, 1.25]],
    [{ shape: 'ring', size: [0.5, 1] }, [1, 0, 1]],
  ])('%o reaches %o', (changes, corner) => {
    const geometry = geometryFor(part('a', changes).part);
    geometry?.computeBoundingBox();
    expect(geometry?.boundingBox?.max.toArray()).toEqual(near(corner));
  });
});

describe('cost', () => {
  const many = (count: number, changes: (index: number) => Partial<ScenePart>) =>
    Array.from({ length: count }, (_, index) => part(`p${index}`, changes(index)));
  const meshesOf = ({ views }: SceneModel) => [...views.values()].flatMap(({ mesh }) => mesh ?? []);
  const trianglesOf = (model: SceneModel) => meshesOf(model).map(({ geometry }) => (geometry.index?.count ?? 0) / 3);

  test('copies share a geometry and a material, which are freed with the last of them', () => {
    const copies = many(3, (index) => ({ position: [index, 0, 0] }));
    const { model, reveals } = revealed(copies);
    const shared = new Set(meshesOf(model).flatMap(({ geometry, material }) => [geometry, material]));
    const freed = [...shared].map((thing) => vi.spyOn(thing, 'dispose'));
    // One copy stays, so nothing may be freed yet. `dispose` then updates with no parts at all,
    // and each shared thing has to go exactly once.
    model.update(copies.slice(2), reveals, new Map(), emptyEffects);
    expect(freed.map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
    model.dispose();
    expect(freed.map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  });

  test('a model gets coarser only once it is very rich, its earlier parts too', () => {
    const points = Array.from({ length: 150 }, (_, index) => [index % 7, index % 11, index % 13]);
    // Each radius differs, so no two tubes share a geometry and the triangles really add up.
    const tubes = many(200, (index) => ({ shape: 'tube', points, radius: 0.05 + index / 1000 }));
    const { model, reveals } = revealed(tubes.slice(0, 10));
    expect(Math.min(...trianglesOf(model))).toBeGreaterThan(21_000);
    model.update(tubes, reveals, new Map(), emptyEffects);
    // At the first detail 200 tubes would need over 4.2 million triangles. The first ten are known
    // items with existing views, so this also needs `setDetail` to swap their geometry.
    expect(sum(trianglesOf(model))).toBeLessThan(400_000);
  });

  test('glows of 900 colours and sizes make do with a few textures', () => {
    // The fake context gets a gradient that ignores its colour stops, because only the number of
    // canvases matters here.
    const context = Object.assign(recordingCanvas().context, { createRadialGradient: () => ({ addColorStop() {} }) });
    const createElement = vi.fn(() => ({ getContext: () => context }));
    vi.stubGlobal('document', { createElement });
    onTestFinished(() => void vi.unstubAllGlobals());
    revealed(
      many(900, (index) => ({
        shape: index % 2 ? 'ring' : 'sphere',
        size: [0.2 + index / 1200, 1],
        material: 'glow',
        color: `rgb(${index % 256}, ${index % 251}, 0)`,
      })),
    );
    // `PartStock` allows 16 rings of their own, ten shared white ones and one halo, 27 in all.
    expect(createElement.mock.calls.length).toBeLessThan(30);
  });

  test('a large group is not measured for each of a flood of moves', () => {
    const moves = Array.from({ length: 200 }, (_, y) => ({ target: 'all', to: [0, y, 0], secs: 1, startMs: 3000 }));
    const { model } = revealed([part('all', { shape: 'group' }), ...many(100, () => ({ parent: 'all' }))], { moves });
    const addMesh = vi.spyOn(ExtentMeter.prototype, 'addMesh');
    model.measure();
    // Without a limit, 200 moves of 100 boxes would mean 20,000 measurements. The budget of 2000
    // parts is checked before each family of 101, so it runs out after 20 families: 2000 boxes,
    // plus 100 for the resting pose.
    expect(addMesh.mock.calls.length).toBeLessThan(2500);
    addMesh.mockRestore();
  });
});

describe('effects', () => {
  test("the latest colour wins, a part's own or its group's, and reaches no copy", () => {
    // All three start at the same time, so their order in the list decides: the group's blue
    // covers the lime before it, and yellow covers the blue. The copy stays red because a
    // repainted part takes another material instead of changing the shared one.
    const recolors = Object.entries({ early: 'lime', group: 'blue', late: 'yellow' }).map(([target, color]) => ({
      target,
      color,
      startMs: 0,
    }));
    const children = ['early', 'late'].map((id) => part(id, { parent: 'group' }));
    const { model } = revealed([part('group', { shape: 'group' }), ...children, part('copy')], { recolors });
    model.step(builtMs, 1);
    const colors = ['early', 'late', 'copy'].map((id) => model.views.get(id)?.mesh?.material.color.getHexString());
    expect(colors).toEqual(['0000ff', 'ffff00', 'ff0000']);
  });

  test('moves wait for their start and glide one after the other', () => {
    const moves = [
      { target: 'a', to: [2, 0, 0], secs: 1, startMs: 3000 },
      { target: 'a', to: [2, 4, 0], secs: 2, startMs: 5000 },
    ];
    const { model, pointAt } = revealed([part('a')], { moves });
    // The pop-in is over by now, so only the waiting move can keep this true.
    expect(model.step(builtMs, 1).isMoving).toBe(true);
    const path = [builtMs, 3500, 4500, 6000, 8000].map((now) => pointAt(now, 'a').slice(0, 2).join());
    expect(path).toEqual(['0,0', '1,0', '2,0', '2,2', '2,4']);
    expect(model.step(8000, 1).isMoving).toBe(false);
  });

  test('recolouring a group paints what hangs from it, and an unknown colour changes nothing', () => {
    // The unknown colour comes last with the same start, so it would win if it counted.
    const recolors = ['#0000ff', 'nonsense'].map((color) => ({ target: 'group', color, startMs: 0 }));
    const { model } = revealed([part('group', { shape: 'group' }), part('in', { parent: 'group' }), part('out')], {
      recolors,
    });
    model.step(builtMs, 1);
    expect(['in', 'out'].map((id) => model.views.get(id)?.mesh?.material.color.getHexString())).toEqual([
      '0000ff',
      'ff0000',
    ]);
  });

  test.each([true, false])('a glow takes a new colour only where it is paint (on paper: %s)', (isOnPaper) => {
    const spark = part('spark', { material: 'glow', size: [0.05, 0.05, 0.05] });
    // `repaint` leaves a material that adds light as it is, so off paper the spark keeps its own
    // colour.
    const { model } = revealed([spark], { recolors: [{ target: 'spark', color: 'blue', startMs: 0 }] }, { isOnPaper });
    model.step(builtMs, 1);
    expect(model.views.get('spark')?.mesh?.material.color.getHexString() === '0000ff').toBe(isOnPaper);
  });

  test('under reduced motion a move is a jump and nothing keeps moving', () => {
    // After one second this bob would stand at its peak and lift the part by 1, so a y of 0 shows
    // that it is not played. The move would normally last until 9000 ms.
    const motions = [{ target: 'a', motion: { bob: { amount: 1, period: 4 } }, startMs: 0 }];
    const { model, pointAt } = revealed(
      [part('a')],
      { motions, moves: [{ target: 'a', to: [1, 0, 0], secs: 9, startMs: 0 }] },
      { isReducedMotion: true },
    );
    expect(pointAt(revealMs, 'a')).toEqual([1, 0, 0]);
    expect(model.step(revealMs, 1)).toMatchObject({ isMoving: false, isAmbient: false });
  });

  test('a lying part spins about its own axis', () => {
    const motions = [
      { target: 'a', motion: { spin: { axis: [0, 1, 0], speed: 0.1 } } satisfies PartMotion, startMs: 0 },
    ];
    // The rotation lays the part's y axis along negative x. A point on that axis stays put while
    // the part spins about it, but would wander off if the spin were about the world's y axis.
    expect(revealed([part('a', { rotation: [0, 0, 90] })], { motions }).pointAt(builtMs, 'a', 1)).toEqual(
      near([-1, 0, 0]),
    );
  });

  test.each([0, 130, 250, 600, 750])('the connecting rod joins crank pin and piston at %i ms', (elapsedMs) => {
    // The rod is built 0.7 long and has to be stretched to 1, so its ends stay at 0.35 either way
    // in its own space. The piston rests at 1.3, which is radius plus length above the pivot.
    const parts = [part('crank'), part('rod', { size: [0.05, 0.7] }), part('piston', { position: [0, 1.3, 0] })];
    const motion: PartMotion = {
      crankSlider: {
        crank: 'crank',
        rod: 'rod',
        piston: 'piston',
        radius: 0.3,
        length: 1,
        speed: 1,
        phase: 0,
        pivot: [0, 0, 0],
      },
    };
    const { nodeAt, pointAt } = revealed(parts, { motions: [{ target: 'crank', motion, startMs: builtMs }] });
    const now = builtMs + elapsedMs;
    // The pin is fixed to the crank, one radius along its own x axis, so this also checks the
    // crank's turn.
    const pin = nodeAt(now, 'crank').localToWorld(new Vector3(0.3, 0, 0));
    expect(pointAt(now, 'rod', -0.35)).toEqual(near(pin.toArray()));
    expect(pointAt(now, 'rod', 0.35)).toEqual(near(pointAt(now, 'piston')));
    expect(pin.distanceTo(nodeAt(now, 'piston').position)).toBeCloseTo(1);
  });
});

test("a group's label points at its biggest part, not at the air between its parts", () => {
  const { model } = revealed([
    part('kit', { shape: 'group', label: 'pair' }),
    part('small', { parent: 'kit', size: [1, 1, 1], position: [-4, -3, 0] }),
    part('big', { parent: 'kit', size: [2, 2, 2], position: [4, 0, 0] }),
  ]);
  model.step(builtMs, 1);
  // `step` sets poses but not world matrices, and no renderer is there to refresh them.
  model.root.updateMatrixWorld(true);
  const camera = new OrthographicCamera(-10, 10, 10, -10, -10, 10);
  const size = { width: 20, height: 20 };
  const [anchor] = frameInfo({ model, extent: null, active: null, camera, size, now: builtMs }).anchors;
  // The camera shows 20 units across 20 pixels, so x on screen is x in the world plus 10. The big
  // box spans 3 to 5, which gives 13 and 15; the small one would give 5.5 and 6.5.
  expect([anchor?.left.x, anchor?.right.x]).toEqual(near([13, 15]));
});
