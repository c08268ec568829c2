import { distance, lerpPoint, type Point, pathLength } from '@common/geometry/point';
import type { InkPath } from '../../ink/inkStroke';

/** How far from a joint its rounding begins, as a share of the writing's size. */
const bendReach = 0.2;
const cornerReach = 0.035;
const sharpestBend = Math.cos((75 * Math.PI) / 180);

/** The font's letters are straight segments, which show at any size. A pen rounds the bends and keeps the corners. */
export function buildPenPath(points: readonly Point[], size: number): InkPath {
  const path = new Path2D();
  for (const [index, joint] of points.entries()) {
    const [before, after] = [points[index - 1], points[index + 1]];
    if (!before) path.moveTo(joint.x, joint.y);
    else if (!after) path.lineTo(joint.x, joint.y);
    else addRoundedJoint(path, before, joint, after, size);
  }
  return { path, length: pathLength(points) };
}

function addRoundedJoint(path: Path2D, before: Point, joint: Point, after: Point, size: number): void {
  const reach = size * (turnCosine(before, joint, after) > sharpestBend ? bendReach : cornerReach);
  const towards = (end: Point) => lerpPoint(joint, end, Math.min(0.5, reach / distance(joint, end)));
  const [entry, exit] = [towards(before), towards(after)];
  path.lineTo(entry.x, entry.y);
  path.quadraticCurveTo(joint.x, joint.y, exit.x, exit.y);
}

function turnCosine(before: Point, joint: Point, after: Point): number {
  const along = (joint.x - before.x) * (after.x - joint.x) + (joint.y - before.y) * (after.y - joint.y);
  return along / (distance(before, joint) * distance(joint, after));
}
