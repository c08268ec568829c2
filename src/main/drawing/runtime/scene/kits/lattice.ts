/*
 * Builds a small crystal of balls joined by rods. Whole-number sites are generated first and
 * turned into positions by `placeOf`, so atoms and bonds share one spacing and origin. The kind
 * decides which ball stands at a site and whether extra atoms fill the cell centres; an unknown
 * kind gives the plain cubic grid.
 */
import type { Vector3 } from '@common/drawing/scenePart';
import { colorOr, countWithin, numberOr, type Options, textOf } from '../../arguments';
import { times } from '../../arithmetic';
import { type SceneBuilder, withMembers } from '../sceneBuilder';
import { added } from '../vectors';
import { kitRoot, labelParts } from './kit';

const maximumKindLength = 12;
const atomRadius = 0.13;
const sodium = { radius: atomRadius, color: '#8b5cf6' };
const chloride = { radius: 0.2, color: '#3fae5a' };
const floorHeight = 0.2;
const neighbourSteps: Vector3[] = [
  [1, 0, 0],
  [0, 1, 0],
  [0, 0, 1],
];

/**
 * Reads the index as three digits in base `side`: with side 3, index 14 becomes [1, 1, 2].
 */
function cube(side: number): Vector3[] {
  return times(side ** 3, (index) => [Math.floor(index / side ** 2), Math.floor(index / side) % side, index % side]);
}

/** Simple cubic, body-centred ("bcc") or rock salt ("nacl"). */
export function lattice(scene: SceneBuilder, kindArgument: unknown, size: unknown, options: Options) {
  const parent = kitRoot(scene, options);
  if (!parent) return null;
  const kind = textOf(kindArgument, maximumKindLength).toLowerCase();
  const isSalt = kind === 'nacl' || kind === 'salt';
  const side = countWithin(size, 3, 2, 5);
  const spacing = numberOr(options.spacing, 0.7);
  const halfWidth = ((side - 1) * spacing) / 2;
  // Centres the grid on x and z and lifts its lowest layer to 0.2. With side 3 and spacing 0.7, x
  // takes the values -0.7, 0 and 0.7.
  const placeOf = (site: Vector3) => added([-halfWidth, floorHeight, -halfWidth], site, spacing);
  const atomAt = (site: Vector3, { radius, color }: typeof sodium) =>
    scene.ball(radius, { parent, pos: placeOf(site), color, material: 'glossy' });

  const grid = cube(side);
  const cornerAtom = { radius: atomRadius, color: colorOr(options.color, '#3b7ff0') };
  const centerAtom = { radius: atomRadius, color: colorOr(options.color2 ?? options.color, '#f08a2c') };
  // A step along one axis flips the parity, so neighbours are opposite ions. The shared objects
  // themselves are returned because the labels below compare by identity.
  const ionAt = ([x, y, z]: Vector3) => ((x + y + z) % 2 === 0 ? sodium : chloride);
  // Grid atoms come first, in the order of `grid`, so one index serves both arrays when ions are
  // labelled.
  const atoms = [
    ...grid.map((site) => atomAt(site, isSalt ? ionAt(site) : cornerAtom)),
    ...(kind === 'bcc' ? cube(side - 1) : []).map((cell) => atomAt(added(cell, [0.5, 0.5, 0.5]), centerAtom)),
  ];

  const bondLook = { parent, radius: 0.025, color: '#c9ccd2' };
  for (const site of grid) {
    for (const step of neighbourSteps) {
      const neighbour = added(site, step);
      // Steps go only upward, so no bond is drawn twice. Sites run from 0 to side - 1, so a
      // coordinate equal to `side` means the step left the grid.
      if (!neighbour.includes(side)) scene.rod(placeOf(site), placeOf(neighbour), bondLook);
    }
  }
  if (isSalt) {
    const ions = (ion: typeof sodium) => grid.flatMap((site, index) => (ionAt(site) === ion ? [atoms[index]] : []));
    labelParts(scene, options, [
      [ions(sodium), 'sodium'],
      [ions(chloride), 'chloride'],
    ]);
  }
  return withMembers(parent, { atoms });
}
