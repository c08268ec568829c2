import type { Point } from '@common/geometry/point';
import { curveSteps } from './arrows/arrowCurve';
import type { PaperGeometry } from './paperGeometry';

/** In card units: far less than a pixel. */
const unseenDistance = 0.05;

/** Whether two layouts of one item differ at most in where the whole of it stands. */
export function haveSameLook(first: PaperGeometry, second: PaperGeometry): boolean {
  if (first === second) return true;
  const [dx, dy] = [second.box.x - first.box.x, second.box.y - first.box.y];
  const others = landmarks(second);
  return landmarks(first).every((point, index) => {
    const other = others[index];
    if (!point || !other) return point === other;
    return Math.abs(other.x - point.x - dx) < unseenDistance && Math.abs(other.y - point.y - dy) < unseenDistance;
  });
}

/** The few points that, given the item, fix all the rest of its geometry. */
function landmarks(geometry: PaperGeometry): (Point | undefined)[] {
  switch (geometry.kind) {
    case 'arrow':
      return [geometry.samples[0], geometry.samples[curveSteps / 2], geometry.samples[curveSteps], geometry.label?.box];
    case 'shape':
      return [geometry.label?.box];
    case 'mark':
      return [{ x: geometry.box.x + geometry.box.width, y: geometry.box.y + geometry.box.height }];
    default:
      return [];
  }
}
