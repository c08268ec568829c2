/*
 * Offers the shape calls of a scene handle and turns their loose arguments into complete measures
 * for the scene builder. Simple solids share one path: stray values are dropped from the size, a
 * rule fills in what is missing, and addPart makes the part. Helix, lathe and extrude first build
 * or check a list of points, and the last two refuse a list too short to form a shape.
 */
import type { ScenePartShape } from '@common/drawing/scenePart';
import { clamp, isFiniteNumber } from '@common/numbers';
import { maximumPartLabelLength } from '../../protocol';
import { countWithin, numberOr, numberWithin, optionsOf, pointsOf, textOf } from '../arguments';
import { type SceneBuilder, withMembers } from './sceneBuilder';
import { added, type Helix, helixPoint, helixPoints, vec3 } from './vectors';

const maximumOutlinePoints = 200;
export const maximumHelixSteps = 480;

/**
 * Height and depth fall back to the width, so [2] is a cube and [2, 1] becomes [2, 1, 2].
 */
const threeSides = ([width = 1, height = width, depth = width]: number[]) => [width, height, depth];

/** Each shape's whole size, from however many of its measures were given. */
const sizeRules = {
  box: threeSides,
  wedge: threeSides,
  // The fourth measure is the corner radius, by default 0.22 of the shortest side.
  roundedBox: (given) => [...threeSides(given), given[3] ?? 0.22 * Math.min(...threeSides(given))],
  sphere: ([x = 0.5, y = x, z = x]) => [x, y, z],
  cylinder: ([radius = 0.3, height = 2 * radius]) => [radius, height],
  // The length includes both round ends, so it can't be less than twice the radius: [0.6] gives
  // 1.2, not 1.
  capsule: ([radius = 0.2, length = 1]) => [radius, Math.max(length, 2 * radius)],
  cone: ([radius = 0.4, height = 1]) => [radius, height],
  torus: ([radius = 0.5, tube = 0.25 * radius]) => [radius, tube],
  // Accepts the two radii in either order and puts the inner one first. One radius alone is the
  // outer: [1] gives [0.7, 1].
  ring: ([first = 1, second = 0.7 * first]) => [Math.min(first, second), Math.max(first, second)],
  disk: ([radius = 0.5, thickness = 0.05]) => [radius, thickness],
  plane: ([width = 2, depth = width]) => [width, depth],
} satisfies Partial<Record<ScenePartShape, (given: number[]) => number[]>>;

/** The calls of a scene handle that make one part. */
export function primitives(scene: SceneBuilder) {
  const solid = (shape: keyof typeof sizeRules) => (size: unknown, given: unknown) => {
    const options = optionsOf(given);
    // A bare number counts as a list of one, and a missing size as an empty list, which yields the
    // shape's defaults.
    const measures = (Array.isArray(size) ? size : [size]).filter(isFiniteNumber);
    const arc = shape === 'torus' && isFiniteNumber(options.arc) ? { arc: clamp(options.arc, 1, 360) } : undefined;
    return scene.addPart(shape, sizeRules[shape](measures), options, arc);
  };

  return {
    box: solid('box'),
    roundedBox: solid('roundedBox'),
    sphere: solid('sphere'),
    cylinder: solid('cylinder'),
    capsule: solid('capsule'),
    cone: solid('cone'),
    torus: solid('torus'),
    ring: solid('ring'),
    disk: solid('disk'),
    wedge: solid('wedge'),
    plane: solid('plane'),
    tube: (points: unknown, options: unknown) => scene.tube(points, optionsOf(options)),
    helix: (options: unknown) => helix(scene, options),
    lathe: (profile: unknown, options: unknown) => lathe(scene, profile, options),
    extrude: (outline: unknown, depth: unknown, options: unknown) => extrude(scene, outline, depth, options),
    text(words: unknown, given: unknown) {
      const options = optionsOf(given);
      const text = textOf(words, maximumPartLabelLength);
      return scene.addPart('text', [numberOr(options.size, 1)], options, { text });
    },
    group: (options: unknown) => scene.group(optionsOf(options)),
    rod: (from: unknown, to: unknown, options: unknown) => scene.rod(from, to, optionsOf(options)),
    label: (part: unknown, words: unknown) => scene.label(part, words),
  };
}

function helix(scene: SceneBuilder, given: unknown) {
  const options = optionsOf(given);
  // Settled first because the default height depends on it: a pitch of 1 over 2 turns rises 2.
  const turns = numberWithin(options.turns, 2, 0.1, 40);
  const coil: Helix = {
    radius: numberOr(options.radius, 0.5),
    height: numberOr(options.height, numberOr(options.pitch, 1) * turns),
    turns,
    phase: numberOr(options.phase, 0),
  };
  const base = vec3(options.pos ?? options.at);
  // 48 steps a turn, so 2 turns take 96. From 10 turns on the cap of 480 holds and the steps grow
  // coarser.
  const points = helixPoints(coil, countWithin(48 * turns, 0, 24, maximumHelixSteps));
  // Thickness is the full width of the wire, so it is halved for the tube's radius. The points
  // stay relative to the base, which goes in as pos.
  const tube = scene.tube(points, { ...options, pos: base, radius: numberOr(options.thickness, 0.12) / 2 });
  // Lets callers place things along the coil: t runs from 0 to 1 over its length and is held to
  // that range. The base is added because helixPoint starts from the coil's own origin.
  return tube && withMembers(tube, { at: (t: unknown) => added(base, helixPoint(coil, numberWithin(t, 0, 0, 1))) });
}

function lathe(scene: SceneBuilder, profile: unknown, options: unknown) {
  // A negative radius would cross the axis, so it is pulled back to 0.
  const points = pointsOf(profile, maximumOutlinePoints).map(([radius, y]) => [Math.max(0, radius), y]);
  if (points.length < 2) return scene.refuse('s.lathe needs a profile of [radius, y] points');
  return scene.addPart('lathe', [], optionsOf(options), { points });
}

function extrude(scene: SceneBuilder, outline: unknown, second: unknown, third: unknown) {
  const points = pointsOf(outline, maximumOutlinePoints);
  if (points.length < 3) return scene.refuse('s.extrude needs an outline of at least three [x, y] points');
  // The depth may be left out: a second argument that isn't a number is taken as the options, and
  // depth is then read from there.
  const options = optionsOf(isFiniteNumber(second) ? third : second);
  const depth = numberWithin(numberOr(second, options.depth), 0.2, 0.001, 50);
  return scene.addPart('extrude', [], options, { points, depth });
}
