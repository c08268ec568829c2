import type { Vector3 } from '@common/drawing/scenePart';
import { fullTurn, isFiniteNumber } from '@common/numbers';
import { numberOr, optionsOf } from '../arguments';
import { deg, rad, times } from '../arithmetic';

export type AxisName = 'x' | 'y' | 'z';
type Vector = Readonly<Vector3>;

export const origin: Vector = [0, 0, 0];
export const up: Vector = [0, 1, 0];
export const negligibleLength = 0.000001;

const namedAxes = new Map<string, Vector>([
  ['x', [1, 0, 0]],
  ['y', up],
  ['z', [0, 0, 1]],
]);

/** From a list, from `{ x, y, z }`, from a part's handle, or from one number for all three. */
export function vec3(value: unknown, fallback: Vector = origin): Vector3 {
  if (Array.isArray(value)) {
    return [numberOr(value[0], fallback[0]), numberOr(value[1], fallback[1]), numberOr(value[2], fallback[2])];
  }
  if (isFiniteNumber(value)) return [value, value, value];
  const { x, y, z, pos } = optionsOf(value);
  // A kept handle has an `x` and a `y` but no `z`, so its `pos` comes first.
  if (Array.isArray(pos)) return vec3(pos, fallback);
  return isFiniteNumber(x) ? vec3([x, y, z], fallback) : [...fallback];
}

/** A direction of length 1, from an axis's name or from a vector. */
export function axisVector(axis: unknown, fallback: Vector = up): Vector3 {
  const named = typeof axis === 'string' ? namedAxes.get(axis.toLowerCase()) : undefined;
  const vector = vec3(named ?? axis, fallback);
  const length = Math.hypot(...vector);
  return length > negligibleLength ? scaled(vector, 1 / length) : [...fallback];
}

export function added(first: Vector, second: Vector, factor = 1): Vector3 {
  return [first[0] + factor * second[0], first[1] + factor * second[1], first[2] + factor * second[2]];
}

export function scaled(vector: Vector, factor: number): Vector3 {
  return added(origin, vector, factor);
}

/** A point of a level circle about the y axis; the angle is in radians. */
export function onCircle(radius: number, angle: number, y = 0): Vector3 {
  return [Math.cos(angle) * radius, y, Math.sin(angle) * radius];
}

export function turnedAbout(axis: AxisName, degrees: number, [x, y, z]: Vector): Vector3 {
  const cos = Math.cos(rad(degrees));
  const sin = Math.sin(rad(degrees));
  if (axis === 'x') return [x, y * cos - z * sin, y * sin + z * cos];
  return axis === 'y' ? [x * cos + z * sin, y, z * cos - x * sin] : [x * cos - y * sin, x * sin + y * cos, z];
}

/** The angles of a part that has `rotation` and is then turned about an axis of its parent. */
export function rotationTurnedAbout(axis: AxisName, degrees: number, [x, y, z]: Vector): Vector3 {
  // The angles stand for Rx · Ry · Rz, so a turn simply adds to its own only while those before it are zero.
  if (axis === 'x') return [x + degrees, y, z];
  if (x === 0 && axis === 'y') return [x, y + degrees, z];
  if (x === 0 && y === 0) return [x, y, z + degrees];

  const imageOf = (unit: Vector) =>
    turnedAbout(axis, degrees, turnedAbout('x', x, turnedAbout('y', y, turnedAbout('z', z, unit))));
  const [across, upward, along] = [imageOf([1, 0, 0]), imageOf(up), imageOf([0, 0, 1])];
  const level = Math.hypot(along[1], along[2]);
  const aboutY = deg(Math.atan2(along[0], level));
  if (level < negligibleLength) return [deg(Math.atan2(upward[2], upward[1])), aboutY, 0];
  return [deg(Math.atan2(-along[1], along[2])), aboutY, deg(Math.atan2(-upward[0], across[0]))];
}

export interface Helix {
  radius: number;
  height: number;
  turns: number;
  /** In degrees. */
  phase: number;
}

export function helixPoint({ radius, height, turns, phase }: Helix, t: number): Vector3 {
  return onCircle(radius, rad(phase) + t * turns * fullTurn, t * height);
}

/** `steps` + 1 points, from `overhang` before the helix's start to as far past its end. */
export function helixPoints(helix: Helix, steps: number, overhang = 0): Vector3[] {
  return times(steps + 1, (step) => helixPoint(helix, ((1 + 2 * overhang) * step) / steps - overhang));
}
