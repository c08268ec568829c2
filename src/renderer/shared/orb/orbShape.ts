import type { Point } from '@common/geometry/point';

export type OrbShape = 'sphere' | 'cursor' | 'head';

export type ShapeWeights = [sphere: number, cursor: number, head: number];

export interface OrbShapeState {
  /** How much of each form is shown: one-hot at rest, slightly outside 0..1 while a morph overshoots. */
  weights: ShapeWeights;
  /** 0 at rest, 1 in the middle of a morph. */
  agitation: number;
  /** Radians, counter-clockwise from the upright arrow. */
  cursorAngle: number;
}

export const restingSphereState: Readonly<OrbShapeState> = { weights: [1, 0, 0], agitation: 0, cursorAngle: 0 };

/** Shape units span -1..1 across the orb's canvas, with y growing upward. */
export const dipPerShapeUnit = 66;

const cursorTip: Point = { x: -0.1176, y: 0.2215 };

/** The arrow's tip, right wing, notch and lower wing, in shape units. */
export const cursorPolygon: readonly Point[] = [
  cursorTip,
  { x: 0.2, y: -0.0656 },
  { x: 0.0469, y: -0.087 },
  { x: -0.0574, y: -0.2027 },
];

const cursorTipGap = 2;

/** Where the orb's centre parks, so that the arrow's tip just touches the target. */
export const cursorFormOffsetFromTarget: Point = {
  x: -cursorTip.x * dipPerShapeUnit + cursorTipGap,
  y: cursorTip.y * dipPerShapeUnit + cursorTipGap,
};

const hitRadiusScaleByShape: Record<OrbShape, number> = { sphere: 1, cursor: 1, head: 1.6 };
const restTolerance = 0.0001;

export function isRestingSphere({ weights: [sphere, cursor, head], agitation }: Readonly<OrbShapeState>): boolean {
  return Math.max(agitation, Math.abs(sphere - 1), Math.abs(cursor), Math.abs(head)) < restTolerance;
}

export function orbShapeHitRadius(state: OrbShapeState | null, sphereHitRadius: number): number {
  if (!state) return sphereHitRadius;
  const sphere = Math.max(state.weights[0], 0);
  const cursor = Math.max(state.weights[1], 0);
  const head = Math.max(state.weights[2], 0);
  const scale = hitRadiusScaleByShape;
  const weighted = sphere * scale.sphere + cursor * scale.cursor + head * scale.head;
  return (sphereHitRadius * weighted) / (sphere + cursor + head || 1);
}
