import type { ScenePart, ScenePartShape } from '@common/drawing/scenePart';
import { sum } from '@common/numbers';
import { tubeSegmentCount } from './partGeometry';

/** More than any kit has. */
const triangleBudget = 1_000_000;
const finerDetails = [1, 0.5];
const coarsestDetail = 0.25;

/** About how many triangles each shape has in full detail, by the number of its points. */
const trianglesByShape: Record<ScenePartShape, (pointCount: number) => number> = {
  group: () => 0,
  text: () => 0,
  plane: () => 12,
  wedge: () => 8,
  cone: () => 80,
  ring: () => 192,
  box: () => 300,
  capsule: () => 950,
  cylinder: () => 1056,
  disk: () => 1056,
  roundedBox: () => 1452,
  sphere: () => 2160,
  torus: () => 3840,
  tube: (pointCount) => 24 * tubeSegmentCount(pointCount),
  lathe: (pointCount) => 112 * pointCount,
  extrude: (pointCount) => 12 * pointCount,
};

/** The share of their usual segments that curved shapes get, each way: all of them, unless the model is very rich. */
export function detailFor(parts: readonly ScenePart[]): number {
  const triangles = sum(parts.map(({ shape, points = [] }) => trianglesByShape[shape](points.length)));
  return finerDetails.find((detail) => triangles * detail ** 2 <= triangleBudget) ?? coarsestDetail;
}
