/*
 * Turns a part's shape, sizes and points into three.js geometry. `geometryFor` looks the shape up
 * in a table of builders and hands the builder a function that scales segment counts by the wanted
 * detail. Sizes left out fall back to defaults, and a shape with nothing to build, or too few
 * points, yields `null`. Cylinders and disks share one turned profile with rounded rims.
 */
import type { ScenePart, ScenePartShape } from '@common/drawing/scenePart';
import { clamp } from '@common/numbers';
import {
  BoxGeometry,
  type BufferGeometry,
  CapsuleGeometry,
  CatmullRomCurve3,
  ConeGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  LatheGeometry,
  MathUtils,
  RingGeometry,
  Shape,
  SphereGeometry,
  TorusGeometry,
  TubeGeometry,
  Vector2,
  Vector3,
} from 'three';
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

/** A rounding smaller than this cannot be seen, so the edge stays sharp. */
const minimumBevel = 0.004;
const minimumTubeRadius = 0.002;
const planeThickness = 0.015;
const quarterTurn = Math.PI / 2;

/** From the number of segments that a curve has in full detail to the number that it gets. */
type Segments = (full: number, least?: number) => number;

const geometryByShape: Record<ScenePartShape, (part: ScenePart, segments: Segments) => BufferGeometry | null> = {
  group: () => null,
  text: () => null,
  box: ({ size: [width = 1, height = 1, depth = 1] }, segments) => {
    // A unit cube would get 0.06, which is capped at 0.04. Below a shortest side of about 0.067
    // the box stays sharp.
    const bevel = 0.06 * Math.min(width, height, depth);
    if (bevel < minimumBevel) return new BoxGeometry(width, height, depth);
    return new RoundedBoxGeometry(width, height, depth, segments(2, 1), Math.min(bevel, 0.04));
  },
  roundedBox: ({ size: [width = 1, height = 1, depth = 1, radius] }, segments) => {
    const smallestSide = Math.min(width, height, depth);
    // The cap just under half the shortest side keeps opposite roundings from meeting. Sides of 1,
    // 1 and 0.5 give 0.11 by default and at most 0.245.
    return new RoundedBoxGeometry(
      width,
      height,
      depth,
      segments(5, 1),
      Math.min(radius ?? 0.22 * smallestSide, 0.49 * smallestSide),
    );
  },
  plane: ({ size: [width = 2, depth = 2] }) => new BoxGeometry(width, planeThickness, depth),
  // A single size makes a ball, since y and z fall back to x; three sizes stretch it into an
  // ellipsoid.
  sphere: ({ size: [x = 0.5, y = x, z = x] }, segments) =>
    new SphereGeometry(1, segments(40), segments(28)).scale(x, y, z),
  cylinder: ({ size: [radius = 0.3, height = 0.6] }, segments) => bevelledCylinderGeometry(radius, height, segments),
  disk: ({ size: [radius = 0.5, thickness = 0.05] }, segments) =>
    mappedFromAbove(bevelledCylinderGeometry(radius, Math.max(thickness, 0.01), segments), radius),
  // `length` includes both round ends, while the library wants only the straight middle: radius
  // 0.2 and length 1 leave 0.6.
  capsule: ({ size: [radius = 0.2, length = 1] }, segments) =>
    new CapsuleGeometry(radius, Math.max(0.001, length - 2 * radius), segments(8, 2), segments(28)),
  cone: ({ size: [radius = 0.4, height = 1] }) => new ConeGeometry(radius, height, 40),
  torus: ({ size: [radius = 0.5, tube = 0.12], arc = 360 }, segments) =>
    new TorusGeometry(
      radius,
      Math.max(minimumTubeRadius, tube),
      segments(20),
      segments(96),
      MathUtils.degToRad(arc),
    ).rotateX(quarterTurn),
  // The library's ring faces along z; this turn lays it level, facing up.
  ring: ({ size: [inner = 0.7, outer = 1] }, segments) =>
    new RingGeometry(Math.max(0.001, inner), outer, segments(96), 1).rotateX(-quarterTurn),
  wedge: ({ size: [width = 1, height = 1, depth = 1] }) => {
    // The side profile is drawn with depth along x and extruded by the width. The turn then swaps
    // these, so width runs along x and the slope falls toward positive z.
    const side = new Shape([new Vector2(0, 0), new Vector2(depth, 0), new Vector2(0, height)]);
    return new ExtrudeGeometry(side, { depth: width, bevelEnabled: false }).rotateY(-quarterTurn).center();
  },
  tube: ({ points = [], radius = 0.05, closed = false }, segments) => {
    if (points.length < 2) return null;
    const stops = points.map(([x = 0, y = 0, z = 0]) => new Vector3(x, y, z));
    // Centripetal spacing keeps the curve from looping or kinking where stops are unevenly spaced.
    const path = new CatmullRomCurve3(stops, closed, 'centripetal');
    const thickness = Math.max(minimumTubeRadius, radius);
    const tube = new TubeGeometry(path, segments(tubeSegmentCount(points.length)), thickness, segments(12), closed);
    // An open end would show the tube to be hollow.
    const capAt = (share: number) =>
      new SphereGeometry(thickness, segments(12), segments(8)).translate(...path.getPoint(share).toArray());
    return closed ? tube : mergeGeometries([tube, capAt(0), capAt(1)]);
  },
  lathe: ({ points = [] }, segments) => {
    if (points.length < 2) return null;
    // A negative radius would carry the profile across the axis, so it is held at zero.
    const profile = points.map(([radius = 0, y = 0]) => new Vector2(Math.max(0, radius), y));
    return new LatheGeometry(profile, segments(56));
  },
  extrude: ({ points = [], depth = 0.2 }, segments) => {
    if (points.length < 3) return null;
    const outline = new Shape(points.map(([x = 0, y = 0]) => new Vector2(x, y)));
    // The bevel is added outside the depth at both ends: a depth of 0.2 gets 0.02 each way and
    // measures 0.24. Shifting by half the depth still centres it.
    const bevel = Math.min(0.02, 0.1 * depth);
    const options = { depth, bevelSize: bevel, bevelThickness: bevel, bevelSegments: segments(2, 1) };
    return new ExtrudeGeometry(outline, options).translate(0, 0, -depth / 2);
  },
};

/** New geometry that the caller owns; `null` for a part without a body. */
export function geometryFor(part: ScenePart, detail = 1): BufferGeometry | null {
  // At a detail of 0.25, 40 segments become 10, while 12 would become 3 and are held at 4, unless
  // the builder names another minimum.
  return geometryByShape[part.shape](part, (full, least = 4) => Math.max(least, Math.round(full * detail)));
}

export function tubeSegmentCount(pointCount: number): number {
  // The triangle estimate in `modelDetail.ts` uses this count too. 5 points get 48 segments, 20
  // get 120, and 150 or more get 900.
  return clamp(6 * pointCount, 48, 900);
}

/** Flat faces with rounded rims, which catch the light as a machined edge does. */
function bevelledCylinderGeometry(radius: number, height: number, segments: Segments): BufferGeometry {
  // Radius 0.3 and height 0.6 give 0.042.
  const bevel = Math.min(0.14 * radius, 0.14 * height, 0.05);
  if (bevel < minimumBevel) return new CylinderGeometry(radius, radius, height, segments(40));

  const top = height / 2;
  // A quarter circle in five points, from the side wall up and inward to the flat top.
  const topRim = [0, 0.25, 0.5, 0.75, 1].map((share) => {
    const angle = share * quarterTurn;
    return new Vector2(radius - bevel + bevel * Math.cos(angle), top - bevel + bevel * Math.sin(angle));
  });
  const upperHalf = [...topRim, new Vector2(0, top)];
  // Mirrored and reversed, so the joined profile runs without a break from the bottom centre out
  // and up to the top centre. Its direction decides which way the faces look.
  const lowerHalf = upperHalf.map(({ x, y }) => new Vector2(x, -y)).reverse();
  return new LatheGeometry([...lowerHalf, ...upperHalf], segments(48));
}

/** Lays a square texture over a round face, centre on centre, the way it lies on a ring. */
function mappedFromAbove(geometry: BufferGeometry, radius: number): BufferGeometry {
  const position = geometry.getAttribute('position');
  const uv = geometry.getAttribute('uv');
  for (let index = 0; index < uv.count; index++) {
    // The centre maps to 0.5 and the rim to 0 or 1, whatever the height, so the side wall takes
    // the texture's edge.
    uv.setXY(index, 0.5 + position.getX(index) / (2 * radius), 0.5 + position.getZ(index) / (2 * radius));
  }
  return geometry;
}
