import type { Vector3 } from '@common/drawing/scenePart';
import { isRecord } from '@common/json';
import type { RequestedPart } from '../../protocol';
import { countWithin, numberWithin, type Options } from '../arguments';
import { times } from '../arithmetic';
import { type AxisName, added, rotationTurnedAbout, turnedAbout, up, vec3 } from './vectors';

const maximumCopyCount = 64;
const fullArc = 360;

/** The signs that a mirror across each axis gives a point. */
const mirrorSigns = new Map<unknown, Vector3>([
  ['x', [-1, 1, 1]],
  ['y', [1, -1, 1]],
  ['z', [1, 1, -1]],
]);

/** What the options `copies`, `around` and `mirror` add to a part, in that order. */
export function copiesOf(part: RequestedPart, { copies, around, mirror }: Options): RequestedPart[] {
  if (!copies && !around && !mirror) return [];
  const repeats = [
    ...(isRecord(copies) ? inARow(part, copies) : []),
    ...(isRecord(around) ? roundAnAxis(part, around) : []),
  ];
  const axes = Array.isArray(mirror) ? mirror.slice(0, maximumCopyCount) : [mirror];
  const images = axes.flatMap((axis) => {
    const signs = mirrorSigns.get(axis);
    return signs ? [part, ...repeats].map((seed) => mirrored(seed, signs)) : [];
  });
  return [...repeats, ...images];
}

/** A rod's ends go wherever its position goes. */
function carried(part: RequestedPart, carry: (point: Vector3) => Vector3, rotation: Vector3): RequestedPart {
  const { position, ends } = part;
  if (ends) return { ...part, position: carry(position), ends: [carry(ends[0]), carry(ends[1])] };
  return { ...part, position: carry(position), rotation };
}

function inARow(part: RequestedPart, options: Options): RequestedPart[] {
  const step = vec3(options.step, up);
  const count = countWithin(options.count, 2, 1, maximumCopyCount);
  return times(count - 1, (index) => carried(part, (point) => added(point, step, index + 1), part.rotation));
}

function roundAnAxis(part: RequestedPart, options: Options): RequestedPart[] {
  const count = countWithin(options.count, 4, 1, maximumCopyCount);
  const axis: AxisName = options.axis === 'x' || options.axis === 'z' ? options.axis : 'y';
  const center = vec3(options.center);
  const arc = numberWithin(options.arc, fullArc, 1, fullArc);
  // A full circle must not put its last copy on the first; a smaller arc ends on one.
  const gapCount = arc === fullArc ? count : count - 1;
  return times(count - 1, (index) => {
    const angle = ((index + 1) * arc) / gapCount;
    const turn = (point: Vector3) => added(center, turnedAbout(axis, angle, added(point, center, -1)));
    return carried(part, turn, rotationTurnedAbout(axis, angle, part.rotation));
  });
}

function mirrored(part: RequestedPart, signs: Vector3): RequestedPart {
  const flip = ([x, y, z]: Vector3, sense = 1): Vector3 => [
    sense * signs[0] * x,
    sense * signs[1] * y,
    sense * signs[2] * z,
  ];
  const image = carried(part, flip, flip(part.rotation, -1));
  // A lathe's profile is spun round its axis, but the path of a tube or the outline of a wing has a handedness.
  if (!part.points || part.shape === 'lathe') return image;
  return { ...image, points: part.points.map((point) => flip(vec3(point)).slice(0, point.length)) };
}
