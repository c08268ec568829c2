import type { Vector3 } from '@common/drawing/scenePart';
import { rad, times } from '../../arithmetic';

export type Atom = [symbol: string, position: Vector3];
export type Bond = [first: number, second: number, order: number];
export interface Molecule {
  atoms: Atom[];
  bonds: Bond[];
}

const elements = new Map([
  ['H', { color: '#f5f5f2', radius: 0.25, name: 'hydrogen' }],
  ['C', { color: '#3a3d44', radius: 0.38, name: 'carbon' }],
  ['N', { color: '#3b6ff0', radius: 0.37, name: 'nitrogen' }],
  ['O', { color: '#e5484d', radius: 0.36, name: 'oxygen' }],
  ['F', { color: '#9ad54a', radius: 0.33, name: 'fluorine' }],
  ['Cl', { color: '#3fae5a', radius: 0.45, name: 'chlorine' }],
  ['Na', { color: '#8b5cf6', radius: 0.5, name: 'sodium' }],
  ['S', { color: '#f6c33c', radius: 0.45, name: 'sulfur' }],
  ['P', { color: '#f08a2c', radius: 0.44, name: 'phosphorus' }],
]);

export function elementOf(symbol: string) {
  return elements.get(symbol) ?? { color: '#c3c7cf', radius: 0.35, name: symbol };
}

/** Every other atom is bound to the first. */
function boundToFirst(order: number, ...atoms: Atom[]): Molecule {
  return { atoms, bonds: times(atoms.length - 1, (index) => [0, index + 1, order]) };
}

function atom(symbol: string, x: number, y = 0, z = 0): Atom {
  return [symbol, [x, y, z]];
}

/** Methane's hydrogens sit on alternate corners of a cube. */
const corner = 1.09 / Math.sqrt(3);

const molecules: Record<string, Molecule> = {
  H2O: boundToFirst(1, atom('O', 0), atom('H', 0.76, -0.59), atom('H', -0.76, -0.59)),
  CO2: boundToFirst(2, atom('C', 0), atom('O', 1.16), atom('O', -1.16)),
  CH4: boundToFirst(
    1,
    atom('C', 0),
    atom('H', corner, corner, corner),
    atom('H', corner, -corner, -corner),
    atom('H', -corner, corner, -corner),
    atom('H', -corner, -corner, corner),
  ),
  NH3: boundToFirst(
    1,
    atom('N', 0, 0.12),
    atom('H', 0.94, -0.26),
    atom('H', -0.47, -0.26, 0.81),
    atom('H', -0.47, -0.26, -0.81),
  ),
  H2: boundToFirst(1, atom('H', 0.37), atom('H', -0.37)),
  O2: boundToFirst(2, atom('O', 0.6), atom('O', -0.6)),
  N2: boundToFirst(3, atom('N', 0.55), atom('N', -0.55)),
  HCl: boundToFirst(1, atom('Cl', 0.3), atom('H', -0.97)),
  CO: boundToFirst(3, atom('C', 0.56), atom('O', -0.56)),
  NaCl: boundToFirst(1, atom('Na', -0.6), atom('Cl', 0.6)),
};

/** The ring stands upright, facing the viewer. */
function benzene(): Molecule {
  const ringOf = (symbol: string, radius: number) =>
    times(6, (index) => atom(symbol, radius * Math.cos(rad(30 + 60 * index)), radius * Math.sin(rad(30 + 60 * index))));
  const bonds = times(6, (carbon): Bond[] => [
    [carbon, (carbon + 1) % 6, carbon % 2 === 0 ? 2 : 1],
    [carbon, carbon + 6, 1],
  ]);
  return { atoms: [...ringOf('C', 1.39), ...ringOf('H', 2.47)], bonds: bonds.flat() };
}

export function moleculeNamed(formula: string): Molecule | undefined {
  const lowerCase = formula.toLowerCase();
  if (formula === 'C6H6' || lowerCase === 'benzene') return benzene();
  return Object.entries(molecules).find(([key]) => key.toLowerCase() === lowerCase)?.[1];
}
