import type { Point } from '@common/geometry/point';
import { boundsOfPoints, type Size } from '@common/geometry/rect';
import { fullTurn } from '@common/numbers';
import { Box3, type Camera, Matrix4, Vector3 } from 'three';
import type { ModelExtent } from './model/modelExtent';
import type { PartMesh, PartView } from './model/partView';
import type { SceneModel } from './model/sceneModel';

export interface StageBounds {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** The centre of a labelled part, and its ends toward either side of the stage. */
export interface LabelAnchor extends Point {
  partId: string;
  label: string;
  /** The part is only its words, which stand in its place. */
  isText: boolean;
  left: Point;
  right: Point;
}

/** Where things are on the canvas after a frame, in points. */
export interface FrameInfo {
  bounds: StageBounds | null;
  anchors: LabelAnchor[];
  /** The part that is popping in. */
  activePoint: Point | null;
}

interface Frame {
  model: SceneModel;
  extent: ModelExtent | null;
  active: PartView | null;
  camera: Camera;
  size: Size;
  now: number;
}

const rimPointCount = 48;
/** How far out a glowing ring is still bright. */
const glowReach = 0.62;
/** How far along a tube its label points. */
const tubeAnchorShare = 0.75;

export function frameInfo({ model, extent, active, camera, size, now }: Frame): FrameInfo {
  const fromView = (seen: Vector3): Point => {
    const { x, y } = seen.clone().applyMatrix4(camera.projectionMatrix);
    return { x: ((1 + x) / 2) * size.width, y: ((1 - y) / 2) * size.height };
  };
  const project = (point: Vector3) => fromView(point.applyMatrix4(camera.matrixWorldInverse));
  const shown = [...model.views.values()].filter((view) => view.isShownAt(now));

  const anchors = shown.flatMap((view): LabelAnchor[] => {
    const { id, part } = view.item;
    const isText = part.shape === 'text';
    const label = (isText && part.text) || view.label;
    if (!label) return [];
    const { center, reach } = extentOf(pointedAt(view, now), camera);
    const endAt = (offset: number) => fromView(center.clone().setX(center.x + offset));
    return [{ partId: id, label, isText, ...endAt(0), left: endAt(-reach), right: endAt(reach) }];
  });

  const outline = shown.length > 0 && extent ? outlineOf(extent) : null;
  return {
    bounds: outline && stageBoundsOf(outline.map(project)),
    anchors,
    activePoint: active && project(active.node.getWorldPosition(new Vector3())),
  };
}

/**
 * The rims of the upright cylinder around the model. Unlike a box's corners they hold still as it turns, and they
 * leave out its bob: the title pill would jump between above and below whenever the room for it came and went.
 */
function outlineOf({ frameBox, levelRadius }: ModelExtent): Vector3[] {
  const center = frameBox.getCenter(new Vector3());
  return Array.from({ length: 2 * rimPointCount }, (_, index) => {
    const height = (index < rimPointCount ? frameBox.min.y : frameBox.max.y) - center.y;
    return new Vector3().setFromCylindricalCoords(levelRadius, (fullTurn * index) / rimPointCount, height).add(center);
  });
}

function stageBoundsOf(points: Point[]): StageBounds {
  const { x, y, width, height } = boundsOfPoints(points);
  return { left: x, right: x + width, top: y, bottom: y + height };
}

/** The edge of a whole group is mostly empty air, so its label points at the biggest of its parts. */
function pointedAt(view: PartView, now: number): PartView {
  if (view.item.part.shape !== 'group') return view;
  const spanOf = ({ mesh }: PartView) => mesh?.geometry.boundingBox?.getSize(new Vector3()).length() ?? 0;
  return view.children
    .filter((child) => child.isShownAt(now) && child.item.part.material !== 'guide')
    .map((child) => pointedAt(child, now))
    .reduce((biggest, next) => (spanOf(next) > spanOf(biggest) ? next : biggest), view);
}

/**
 * A part's centre and half its width in the camera's own space, so that a leader ends on the near edge of the part
 * from whichever side the turntable shows it.
 */
function extentOf(view: PartView, camera: Camera): { center: Vector3; reach: number } {
  const { shape, material, points = [] } = view.item.part;
  const seen = (local: Vector3) => view.node.localToWorld(local).applyMatrix4(camera.matrixWorldInverse);
  // The middle of a winding tube's box is empty air.
  const onTube = shape === 'tube' && points[Math.floor(tubeAnchorShare * (points.length - 1))];
  if (onTube) return { center: seen(new Vector3(...onTube)), reach: 0 };

  if (!view.mesh) return { center: seen(new Vector3()), reach: 0 };
  const box = seenBox(view.mesh, camera);
  const isFadingOutward = material === 'glow' && (shape === 'ring' || shape === 'disk');
  return {
    center: box.getCenter(new Vector3()),
    reach: ((box.max.x - box.min.x) / 2) * (isFadingOutward ? glowReach : 1),
  };
}

/** Measures the ellipsoid inside the mesh's own box, which unlike that box does not swell and shrink as a wheel spins. */
function seenBox({ geometry, matrixWorld }: PartMesh, camera: Camera): Box3 {
  const own = geometry.boundingBox ?? new Box3();
  const toView = new Matrix4().multiplyMatrices(camera.matrixWorldInverse, matrixWorld);
  const center = own.getCenter(new Vector3()).applyMatrix4(toView);
  toView.scale(own.getSize(new Vector3()));
  const edges = [0, 1, 2].map((column) => new Vector3().setFromMatrixColumn(toView, column));
  const spanOn = (axis: 'x' | 'y' | 'z') => Math.hypot(...edges.map((edge) => edge[axis]));
  return new Box3().setFromCenterAndSize(center, new Vector3(spanOn('x'), spanOn('y'), spanOn('z')));
}
