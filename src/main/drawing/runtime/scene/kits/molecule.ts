/*
 * Turns a formula, or a caller's own atoms and bonds, into glossy balls joined by rods under one
 * root part. Both inputs become the same Molecule shape, so drawing doesn't depend on which was
 * given. Bonds name atoms by index, so the order of atoms must hold from model to sites to balls.
 */
import type { Vector3 } from '@common/drawing/scenePart';
import { listOf } from '@common/json';
import { countWithin, numberOr, type Options, optionsOf, textOf } from '../../arguments';
import { type PartHandle, type SceneBuilder, withMembers } from '../sceneBuilder';
import { added, scaled, vec3 } from '../vectors';
import { kitRoot, labelParts } from './kit';
import { type Atom, type Bond, elementOf, type Molecule, moleculeNamed } from './moleculeTable';

const maximumFormulaLength = 40;
const floorClearance = 0.05;

export function molecule(scene: SceneBuilder, what: unknown, options: Options) {
  // Spaces go before the cut, so "H2 O" is looked up as "H2O". Anything but a string gives '' and
  // is read as a custom molecule.
  const formula = typeof what === 'string' ? what.replace(/\s/g, '').slice(0, maximumFormulaLength) : '';
  const model = formula ? moleculeNamed(formula) : ownMolecule(optionsOf(what));
  if (!model) return scene.refuse(`s.molecule doesn't know ${formula || 'that molecule'}; give {atoms, bonds}`);

  const scale = numberOr(options.scale, 1);
  const sites = model.atoms.map(([symbol, position]) => ({ ...elementOf(symbol), pos: scaled(position, scale) }));
  // The lowest ball surface, not the lowest centre. For H2O at scale 1 it is -0.59 - 0.25 = -0.84,
  // so the root rises to 0.89.
  const lowest = Math.min(...sites.map(({ pos, radius }) => pos[1] - radius * scale));
  const parent = kitRoot(scene, { ...options, pos: options.pos ?? options.at ?? [0, floorClearance - lowest, 0] });
  if (!parent) return null;

  const atoms = sites.map(({ radius, pos, color }) =>
    scene.ball(radius * scale, { parent, pos, color, material: 'glossy' }),
  );
  for (const [first, second, order] of model.bonds) {
    // A bond whose index matches no atom is skipped, which is also how the -1 from a malformed
    // custom bond drops out.
    const [from, to] = [sites[first], sites[second]];
    if (from && to) addBond(scene, parent, [from.pos, to.pos], order, scale);
  }
  const names = sites.map(({ name }) => name);
  labelParts(
    scene,
    options,
    [...new Set(names)].map((name) => [atoms.filter((_, index) => names[index] === name), name]),
  );
  return withMembers(parent, { atoms });
}

function ownMolecule({ atoms, bonds }: Options): Molecule | undefined {
  if (!Array.isArray(atoms)) return undefined;
  return {
    atoms: atoms.map((atom): Atom => {
      const { el, element, pos } = optionsOf(atom);
      const [symbol, position] = Array.isArray(atom) ? atom : [el ?? element, pos];
      return [textOf(symbol, 2), vec3(position)];
    }),
    bonds: listOf(bonds)
      .filter(Array.isArray)
      .map(([first, second, order]): Bond => [numberOr(first, -1), numberOr(second, -1), countWithin(order, 1, 1, 3)]),
  };
}

/** The strands of a double or triple bond lie side by side as the viewer sees them. */
function addBond(
  scene: SceneBuilder,
  parent: PartHandle,
  [from, to]: [Vector3, Vector3],
  order: number,
  scale: number,
) {
  const span = added(to, from, -1);
  // Perpendicular to the bond in the x-y plane: a span of [1.16, 0, 0] gives [0, 1, 0]. The
  // fallback of 1 avoids dividing by zero when two atoms coincide.
  const across = scaled([-span[1], span[0], 0], 1 / (Math.hypot(...span) || 1));
  const side: Vector3 = Math.hypot(...across) < 0.1 ? [0, 0, 1] : across;
  const look = { parent, radius: (order === 1 ? 0.07 : 0.045) * scale, color: '#c9ccd2', material: 'glossy' };
  for (let strand = 0; strand < order; strand++) {
    // Centres the strands on the bond: at scale 1 a double bond gets -0.09 and 0.09, a triple
    // -0.18, 0 and 0.18.
    const offset = (strand - (order - 1) / 2) * 0.18 * scale;
    scene.rod(added(from, side, offset), added(to, side, offset), look);
  }
}
