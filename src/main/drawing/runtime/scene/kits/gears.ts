/*
 * Builds a row of meshing gears, turning unless the speed is zero. `layOutTrain` first fixes tooth
 * counts, radii, angles and positions, each gear depending on the one before it; then `gears`
 * makes a group for each, fills it with a wheel and teeth, and sets it spinning. Meshing rests on
 * one tooth size, set by the first gear and kept through the train, and on speeds that fall as
 * tooth counts rise.
 */
import { fullTurn } from '@common/numbers';
import { colorOr, countWithin, numberOr, type Options, optionsOf } from '../../arguments';
import { deg } from '../../arithmetic';
import { type PartHandle, type SceneBuilder, toyPalette, withMembers } from '../sceneBuilder';
import { added, onCircle, vec3 } from '../vectors';
import { spinUpright } from './kit';

const maximumGears = 6;
const usualRadiusPerTooth = 0.045;

interface Gear {
  teeth: number;
  /** Of the pitch circle, on which two gears touch. */
  radius: number;
  /** The angle of the first tooth, in radians. */
  phase: number;
  /**
   * Distance of the centre from the first gear's centre.
   */
  x: number;
  entry: Options;
}

/** A train of gears that mesh in a row along x. */
export function gears(scene: SceneBuilder, list: unknown, options: Options) {
  const train = layOutTrain((Array.isArray(list) ? list : [list]).slice(0, maximumGears));
  const [driver] = train;
  if (!driver) return null;
  const thickness = numberOr(options.thickness, 0.22);
  const speed = numberOr(options.spin ?? options.speed, 0.12);
  const axis = options.axis ?? 'z';
  const colors = Array.isArray(options.colors) ? options.colors : toyPalette;
  // Teeth reach one tooth size beyond the pitch circle, so 1.1 leaves a little room under the
  // largest gear. A single gear of 12 teeth has radius 0.54 and is raised 0.5895, with tips at
  // 0.585.
  const clearance = Math.max(...train.map(({ radius }) => radius)) + (1.1 * driver.radius) / driver.teeth;
  const base = vec3(options.pos ?? options.at, [0, axis === 'y' ? thickness / 2 : clearance, 0]);

  const made: PartHandle[] = [];
  for (const [index, gear] of train.entries()) {
    const { teeth, radius, x, entry } = gear;
    const group = scene.group({ pos: added(base, [x, 0, 0]), axis, parent: options.parent, label: entry.label });
    // Stops at the first refused group but still returns the gears made before it.
    if (!group) break;
    const color = colorOr(entry.color ?? colors[index % colors.length], '#f6c33c');
    addWheelAndTeeth(scene, gear, thickness, { parent: group, color, material: options.material });
    // Neighbours turn opposite ways, at speeds inverse to their teeth: a 24-tooth gear beside a
    // 12-tooth driver at 0.12 turns at -0.06.
    if (speed !== 0) spinUpright(scene, group, ((index % 2 === 0 ? speed : -speed) * driver.teeth) / teeth);
    made.push(withMembers(group, { teeth, radius }));
  }
  return made;
}

function layOutTrain(entries: unknown[]): Gear[] {
  const train: Gear[] = [];
  for (const given of entries) {
    const entry = optionsOf(given);
    // An entry may be a plain number of teeth or a record with `teeth`.
    const teeth = countWithin(numberOr(given, entry.teeth), 12, 6, 48);
    const previous = train.at(-1);
    if (!previous) {
      // Just the first gear may choose its radius; later ones must follow its tooth size to mesh.
      // Zero or nothing gives 0.045 for each tooth.
      const radius = Math.abs(numberOr(entry.radius, 0)) || usualRadiusPerTooth * teeth;
      train.push({ teeth, radius, phase: 0, x: 0, entry });
      continue;
    }
    const toothSize = previous.radius / previous.teeth;
    const radius = toothSize * teeth;
    const pitch = fullTurn / previous.teeth;
    // Half a pitch on from the neighbour's nearest tooth, so that each tooth meets a gap.
    const offset = (((previous.phase % pitch) + pitch) % pitch) * previous.radius;
    // `offset` is an arc length on the neighbour's circle, so dividing by this radius turns it
    // into an angle here. With a first gear of 12 teeth and a second of 24, it is 0 and the phase
    // is π - π / 24, half a pitch short of the side facing the neighbour, so a gap lies there.
    const phase = Math.PI - (offset + Math.PI * toothSize) / radius;
    train.push({ teeth, radius, phase, x: previous.x + previous.radius + radius, entry });
  }
  return train;
}

function addWheelAndTeeth(scene: SceneBuilder, { teeth, radius, phase }: Gear, thickness: number, look: Options): void {
  const toothSize = radius / teeth;
  const hubLook = { parent: look.parent, color: '#9aa0a8', material: 'metal' };
  // The teeth begin 1.15 tooth sizes inside the pitch circle, slightly within this wheel, so no
  // slit shows between them.
  scene.addPart('cylinder', [radius - 1.1 * toothSize, thickness], look);
  scene.addPart('cylinder', [Math.max(0.05, 0.22 * radius), 1.5 * thickness], hubLook);
  for (let tooth = 0; tooth < teeth; tooth++) {
    const angle = phase + (fullTurn * tooth) / teeth;
    // The turn by the negative angle points the box's long side outward. Its width is 40% of a
    // pitch, which leaves room for the other gear's teeth.
    const placed = { ...look, pos: onCircle(radius - 0.075 * toothSize, angle), rot: [0, -deg(angle), 0] };
    scene.addPart('box', [2.15 * toothSize, thickness, 0.8 * Math.PI * toothSize], placed);
  }
}
