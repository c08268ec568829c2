/*
 * Makes two machine parts from primitives. A spring is a single tube along a helix and takes its
 * options directly, while a wheel is a group of tire, rim, hub and spokes that can be set spinning
 * as a whole.
 */
import { fullTurn } from '@common/numbers';
import { colorOr, countWithin, numberOr, numberWithin, type Options } from '../../arguments';
import { maximumHelixSteps } from '../primitives';
import type { SceneBuilder } from '../sceneBuilder';
import { helixPoints, onCircle } from '../vectors';
import { kitRoot, spinUpright } from './kit';

export function spring(scene: SceneBuilder, options: Options) {
  const turns = numberWithin(options.coils, 8, 1, 40);
  const coil = { radius: numberOr(options.radius, 0.3), height: numberOr(options.length, 1.5), turns, phase: 0 };
  // 36 steps a turn, 288 for the usual 8 coils, held to the helix limit.
  const points = helixPoints(coil, Math.min(maximumHelixSteps, Math.round(36 * turns)));
  // The radius must follow the spread: in the options it is the coil's, but the tube needs the
  // wire's, 0.035 by default.
  return scene.tube(points, { ...options, radius: numberOr(options.thickness, 0.05) / 2 + 0.01 });
}

export function wheel(scene: SceneBuilder, options: Options) {
  const parent = kitRoot(scene, { ...options, axis: options.axis ?? 'x' });
  if (!parent) return null;
  const radius = numberOr(options.radius, 0.4);
  const width = numberOr(options.width, 0.6 * radius);
  const metal = (color: string) => ({ parent, color, material: 'metal' });

  const tire = { parent, color: colorOr(options.tireColor ?? options.color, '#2a2a2e'), material: 'rubber' };
  scene.addPart('torus', [radius - 0.28 * width, 0.42 * width], tire);
  scene.addPart('cylinder', [0.66 * radius, 0.7 * width], metal(colorOr(options.rimColor, '#c3c7cf')));
  scene.addPart('cylinder', [0.16 * radius, 0.95 * width], metal('#8f949c'));

  const spokes = countWithin(options.spokes, 5, 0, 16);
  const spokeLook = { ...metal('#9aa0a8'), radius: 0.05 * radius };
  for (let spoke = 0; spoke < spokes; spoke++) {
    // With no spokes the loop never runs, so nothing is divided by zero.
    const angle = (fullTurn * spoke) / spokes;
    // Each spoke is drawn on both sides, just outside the rim's faces at 0.35 of the width; inside
    // the rim it would be hidden.
    for (const face of [0.38 * width, -0.38 * width]) {
      scene.rod(onCircle(0.15 * radius, angle, face), onCircle(0.6 * radius, angle, face), spokeLook);
    }
  }
  // `spin: true` turns at 0.5, while 0 or nothing leaves the wheel still.
  if (options.spin) spinUpright(scene, parent, numberOr(options.spin, 0.5));
  return parent;
}
