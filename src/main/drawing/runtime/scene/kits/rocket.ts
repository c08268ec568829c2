/*
 * Stacks a rocket upwards from its root: engine bells, then equal tank stages, then the nose. One
 * plan holds the measures and looks that the helpers share, so each section can work out where it
 * meets its neighbour without asking the others. The helpers return handles, which are then
 * labelled and attached to the root's handle.
 */
import { fullTurn } from '@common/numbers';
import { colorOr, countWithin, numberWithin, type Options } from '../../arguments';
import { deg, times } from '../../arithmetic';
import { type PartHandle, type SceneBuilder, withMembers } from '../sceneBuilder';
import { onCircle } from '../vectors';
import { flame } from './flame';
import { kitRoot, labelParts } from './kit';

/**
 * Heights are measured from the root at the foot of the bells. The bells, the stages and the nose
 * together fill the height exactly.
 */
interface RocketPlan {
  parent: PartHandle;
  height: number;
  radius: number;
  stages: number;
  /** Where the body starts. */
  bellHeight: number;
  /**
   * Taken off the top of the total height, so a taller nose leaves less room for tanks.
   */
  noseHeight: number;
  body: Options;
  trim: Options;
}

/** A launch rocket standing on its engine bells. */
export function rocket(scene: SceneBuilder, options: Options) {
  const parent = kitRoot(scene, options);
  if (!parent) return null;
  const height = numberWithin(options.height, 3.2, 0.5, 40);
  // The usual radius follows the height, so proportions hold: height 3.2 gives radius 0.272 and
  // bells 0.3536 high.
  const radius = numberWithin(options.radius, 0.085 * height, 0.02, 10);
  const plan: RocketPlan = {
    parent,
    height,
    radius,
    stages: countWithin(options.stages, 2, 1, 4),
    bellHeight: 1.3 * radius,
    noseHeight: 0.22 * height,
    body: { parent, color: colorOr(options.color, '#c9ccd2'), material: 'steel' },
    trim: { parent, color: colorOr(options.finColor ?? options.trimColor, '#23262d'), material: 'paint' },
  };

  const { bells, flames } = addEngines(scene, plan, options);
  const tanks = times(plan.stages, (stage) => addStage(scene, plan, stage));
  const skirt = addSkirt(scene, plan);
  const finCount = countWithin(options.fins, 4, 0, 8);
  // The eighth of a turn sets four fins at 45, 135, 225 and 315 degrees, on the diagonals.
  const fins = times(finCount, (fin) => addFin(scene, plan, (fullTurn * fin) / finCount + Math.PI / 4));
  const nose = addNose(scene, plan);
  const fairingRing = addBand(scene, plan, height - plan.noseHeight + 0.01);

  // The middle tank leads its list and occurs in it again. SceneBuilder.labelAlike writes its
  // words on the first entry and passes over that entry's repeat.
  labelParts(scene, options, [
    [nose, 'payload fairing'],
    [[tanks[Math.floor(plan.stages / 2)], ...tanks], 'propellant tanks'],
    [bells, 'engine bells'],
    [fins, 'fins'],
  ]);
  return withMembers(parent, { nose, fairingRing, tanks, skirt, fins, bells, flames });
}

function addEngines(scene: SceneBuilder, { parent, height, radius, stages, bellHeight }: RocketPlan, options: Options) {
  const count = countWithin(options.engines, stages > 1 ? 2 : 1, 1, 9);
  // Several bells are narrower because they stand off the axis: 0.48 + 0.42 puts their outer edge
  // at 0.9 of the body's radius.
  const mouth = (count === 1 ? 0.75 : 0.42) * radius;
  // Pairs of [radius, y] for the lathe, from the narrow throat down to the mouth.
  const points = [
    [0.55 * mouth, bellHeight],
    [0.6 * mouth, 0.7 * bellHeight],
    [0.85 * mouth, 0.35 * bellHeight],
    [mouth, 0.02],
    [0.9 * mouth, 0],
  ];
  const exhaust = { parent, length: 0.28 * height, radius: 0.95 * mouth, color: options.flameColor };
  const engines = times(count, (engine) => {
    const placeAt = (y: number) => onCircle(count === 1 ? 0 : 0.48 * radius, (fullTurn * engine) / count, y);
    const bell = scene.addPart(
      'lathe',
      [],
      { parent, pos: placeAt(0), color: '#2f333b', material: 'steel' },
      { points },
    );
    // An empty list stands for no flames, so flatMap leaves nothing behind for that engine.
    return { bell, flames: options.flames === false ? [] : [flame(scene, { ...exhaust, pos: placeAt(0.02) })] };
  });
  return { bells: engines.map(({ bell }) => bell), flames: engines.flatMap(({ flames }) => flames) };
}

/** Gives the stage's tank. */
function addStage(scene: SceneBuilder, plan: RocketPlan, stage: number) {
  const { radius, stages, bellHeight } = plan;
  // With the usual measures two stages share 3.2 - 0.704 - 0.3536 = 2.1424, or 1.0712 each.
  const height = (plan.height - plan.noseHeight - bellHeight) / stages;
  const bottom = bellHeight + stage * height;
  const tank = scene.addPart('cylinder', [radius, height], { ...plan.body, pos: [0, bottom + height / 2, 0] });
  // About one band for every 1.6 radii, and at least one. A stage of 1.0712 at radius 0.272 gives
  // 2.46, rounded to 2, placed at its thirds.
  const bands = Math.max(1, Math.round(height / (1.6 * radius)));
  for (let band = 1; band <= bands; band++) addBand(scene, plan, bottom + (height * band) / (bands + 1));
  // A collar covers the joint with the stage above. The top stage meets the nose instead and gets
  // none.
  if (stage < stages - 1) {
    scene.addPart('cylinder', [1.02 * radius, 0.5 * radius], { ...plan.trim, pos: [0, bottom + height, 0] });
  }
  return tank;
}

function addBand(scene: SceneBuilder, { parent, radius }: RocketPlan, y: number) {
  return scene.addPart('torus', [radius, 0.045 * radius], {
    parent,
    pos: [0, y, 0],
    color: '#8d939c',
    material: 'steel',
  });
}

function addSkirt(scene: SceneBuilder, { radius, bellHeight, trim }: RocketPlan) {
  const points = [
    [0.9 * radius, 0],
    [1.02 * radius, 0.5 * radius],
    [radius, 0.5 * radius],
  ];
  return scene.addPart('lathe', [], { ...trim, pos: [0, bellHeight, 0] }, { points });
}

function addFin(scene: SceneBuilder, { height, radius, bellHeight, trim }: RocketPlan, angle: number) {
  const finHeight = 0.16 * height;
  // The lower edge is at -0.45 of the fin's height and the fin is raised by the same amount, so it
  // starts level with the tanks. Its root at 0.96 of the radius sinks slightly into the body.
  const points = [
    [0, -0.45 * finHeight],
    [1.4 * radius, -0.45 * finHeight],
    [0.63 * radius, 0.1 * finHeight],
    [0, 0.55 * finHeight],
  ];
  const placed = {
    ...trim,
    pos: onCircle(0.96 * radius, angle, bellHeight + 0.45 * finHeight),
    rot: [0, -deg(angle), 0],
  };
  return scene.addPart('extrude', [], placed, { points, depth: 0.08 * radius });
}

/** An ogive. */
function addNose(scene: SceneBuilder, { height, radius, noseHeight, body }: RocketPlan) {
  // Full radius at t = 0, to meet the top tank, and zero at t = 1. Halfway up it is 0.866 * 0.96,
  // about 0.83 of the radius.
  const profile = times(11, (step) => step / 10).map((t) => [
    radius * Math.sqrt(1 - t * t) * (1 - 0.08 * t),
    noseHeight * t,
  ]);
  return scene.addPart(
    'lathe',
    [],
    { ...body, pos: [0, height - noseHeight, 0] },
    { points: [...profile, [0, noseHeight]] },
  );
}
