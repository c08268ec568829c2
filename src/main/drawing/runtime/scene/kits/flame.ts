import type { Vector3 } from '@common/drawing/scenePart';
import { colorOr, numberWithin, type Options } from '../../arguments';
import { deg } from '../../arithmetic';
import { type SceneBuilder, withMembers } from '../sceneBuilder';
import { axisVector, scaled } from '../vectors';
import { kitRoot } from './kit';

/** The angles that make a cone's point face away from `direction`. */
function pointingAgainst([x, y, z]: Vector3): Vector3 {
  return [180 + deg(Math.atan2(z, y)), 0, deg(Math.asin(x))];
}

/** A tongue of fire leaving a mouth, against its axis: downward unless another is given. */
export function flame(scene: SceneBuilder, options: Options) {
  // The cones take the axis, so their root must not take it as well.
  const parent = kitRoot(scene, { ...options, axis: undefined });
  if (!parent) return null;
  const length = numberWithin(options.length, 0.8, 0.05, 50);
  const radius = numberWithin(options.radius, 0.22 * length, 0.01, 20);
  const direction = axisVector(options.axis);
  const cone = (width: number, height: number, color: string) => {
    const placed = { parent, pos: scaled(direction, -height / 2), rot: pointingAgainst(direction) };
    return scene.addPart('cone', [width, height], { ...placed, color, material: 'glow' });
  };

  const outer = cone(radius, length, colorOr(options.color, '#ff9a3c'));
  const core = cone(0.5 * radius, 0.72 * length, colorOr(options.coreColor, '#fff4d0'));
  if (options.flicker !== false) {
    scene.animate(outer, { pulse: { amount: 0.1, period: 0.35 } });
    scene.animate(core, { pulse: { amount: 0.16, period: 0.27 } });
  }
  return withMembers(parent, { outer, core });
}
