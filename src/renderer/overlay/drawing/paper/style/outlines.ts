/*
 * Computes outlines as plain points around a centre, for a caller to draw. Except for the heart,
 * which has a formula of its own, they get their points from pointAtAngle and differ in how the
 * radius changes along the turn. The same arguments give the same points, as the hand loop varies
 * by its seed alone.
 */
import type { Point } from '@common/geometry/point';
import { fullTurn } from '@common/numbers';

// None of these closes its outline by repeating the first point.

const loop = { steps: 26, start: -0.62 * Math.PI, startJitter: 0.3, sweep: 2.14 * Math.PI, driftFrom: 0.9, drift: 0.6 };
const pointsPerBump = 4;

const heartSteps = 22;

export function pointAtAngle(center: Point, angle: number, radiusX: number, radiusY = radiusX): Point {
  return { x: center.x + Math.cos(angle) * radiusX, y: center.y + Math.sin(angle) * radiusY };
}

/** A little more than one turn that drifts outward at the end, as a hand circles something. */
export function handLoopPoints(center: Point, radiusX: number, radiusY: number, seed: number): Point[] {
  // Only the seed's last two digits count: seed 50 starts 0.15 radians further on than seed 0.
  const start = loop.start + ((seed % 100) / 100) * loop.startJitter;
  return Array.from({ length: loop.steps + 1 }, (_, index) => {
    const progress = index / loop.steps;
    // The factor stays 1 for nine tenths of the sweep and then grows to 1.06, so the overlapping
    // tail passes outside the beginning.
    const drift = 1 + Math.max(0, progress - loop.driftFrom) * loop.drift;
    return pointAtAngle(center, start + loop.sweep * progress, radiusX * drift, radiusY * drift);
  });
}

export function starPoints(
  center: Point,
  outer: number,
  inner: number,
  tips: number,
  rotation = -Math.PI / 2,
): Point[] {
  // Even places are tips and odd ones notches; five tips give ten points, 36 degrees apart.
  return Array.from({ length: 2 * tips }, (_, index) =>
    pointAtAngle(center, rotation + (index * Math.PI) / tips, index % 2 ? inner : outer),
  );
}

/** For brains and the crowns of trees. */
export function bumpyOutline(center: Point, radiusX: number, radiusY: number, bumps: number, depth: number): Point[] {
  const steps = bumps * pointsPerBump;

  return Array.from({ length: steps }, (_, index) => {
    const angle = (index / steps) * fullTurn;
    // The sine's argument grows by 45 degrees a point, so over one bump the lobe is 0, 0.71, 1 and
    // 0.71 times the depth, then 0 again where the next begins.
    const lobe = Math.abs(Math.sin((angle * bumps) / 2)) * depth;
    return pointAtAngle(center, angle, radiusX + lobe, radiusY + lobe);
  });
}

export function heartPoints(center: Point, scale: number): Point[] {
  return Array.from({ length: heartSteps }, (_, index) => {
    const t = (index / heartSteps) * fullTurn;
    // At t = 0 the rise is 5, the notch at the top; halfway round it is -17, the point at the
    // bottom.
    const rise = 13 * Math.cos(t) - 5 * Math.cos(2 * t) - 2 * Math.cos(3 * t) - Math.cos(4 * t);
    return { x: center.x + 16 * Math.sin(t) ** 3 * scale, y: center.y - rise * scale };
  });
}

export function gearPoints(center: Point, outer: number, inner: number, teeth: number): Point[] {
  return Array.from({ length: teeth }, (_, tooth) => {
    // The share is a place within one tooth's slice: up to the outer radius by 0.18, level until
    // 0.5, down by 0.68, and then along the gap to the next tooth.
    const corner = (share: number, radius: number) =>
      pointAtAngle(center, ((tooth + share) / teeth) * fullTurn, radius);
    return [corner(0, inner), corner(0.18, outer), corner(0.5, outer), corner(0.68, inner)];
  }).flat();
}
