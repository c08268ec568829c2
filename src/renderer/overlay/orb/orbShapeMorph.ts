/*
 * Blends the orb between sphere, cursor and head over 600 ms. `setShape` records the current look
 * as the start and the wanted form as the target, and `step` writes the blend for a given time
 * into `state`. That object is changed in place, so whoever holds it sees each new frame.
 */
import { arch } from '@common/easing';
import { clamp01, lerp } from '@common/numbers';
import type { OrbShape, OrbShapeState, ShapeWeights } from '@renderer/shared/orb/orbShape';

const morphDurationMs = 600;
const morphOvershoot = 1.2;
const sameAngleTolerance = 0.01;

const shapeIndices = { sphere: 0, cursor: 1, head: 2 } as const satisfies Record<OrbShape, number>;
const allShapeIndices = Object.values(shapeIndices);

/**
 * Runs from 0 to 1 but passes 1 on the way, reaching about 1.053 near a progress of 0.64.
 */
function easeOutBack(progress: number): number {
  const remaining = progress - 1;
  return 1 + (morphOvershoot + 1) * remaining ** 3 + morphOvershoot * remaining ** 2;
}

function shortestTurn(from: number, to: number): number {
  // Brings the difference into the range from -π to π: from 3 to -3 it turns about +0.28, not -6.
  return Math.atan2(Math.sin(to - from), Math.cos(to - from));
}

/** Carries the orb from whatever it shows now, even half a morph, to one of its forms. */
export class OrbShapeMorph {
  readonly state: OrbShapeState = { weights: [1, 0, 0], agitation: 0, cursorAngle: 0 };
  targetShape: OrbShape = 'sphere';
  private startWeights: ShapeWeights = [1, 0, 0];
  private targetWeights: ShapeWeights = [1, 0, 0];
  private startAngle = 0;
  private targetAngle = 0;
  /**
   * Makes the initial sphere count as a finished morph.
   */
  private startTimeMs = Number.NEGATIVE_INFINITY;

  get isMorphing(): boolean {
    return performance.now() - this.startTimeMs < morphDurationMs;
  }

  setShape(shape: OrbShape, options: { cursorAngle?: number } = {}): void {
    const nextAngle = options.cursorAngle ?? (shape === 'cursor' ? this.state.cursorAngle : this.targetAngle);
    // Repeated requests must not restart the clock, or a morph asked for on every frame would
    // never finish.
    if (shape === this.targetShape && Math.abs(nextAngle - this.targetAngle) < sameAngleTolerance) return;

    // A copy, since `step` overwrites the state's weights while it still needs the starting
    // values.
    this.startWeights = [...this.state.weights];
    this.targetWeights = [0, 0, 0];
    this.targetWeights[shapeIndices[shape]] = 1;
    this.startAngle = this.state.cursorAngle;
    this.targetAngle = this.startAngle + shortestTurn(this.startAngle, nextAngle);
    this.targetShape = shape;
    this.startTimeMs = performance.now();
  }

  step(frameTimeMs: number): void {
    const progress = clamp01((frameTimeMs - this.startTimeMs) / morphDurationMs);
    const eased = easeOutBack(progress);
    for (const index of allShapeIndices) {
      // The overshoot takes weights outside 0 to 1: at 1.053 for the new form the old one is at
      // -0.053, and the sum stays 1.
      this.state.weights[index] = lerp(this.startWeights[index], this.targetWeights[index], eased);
    }
    this.state.cursorAngle = lerp(this.startAngle, this.targetAngle, eased);
    this.state.agitation = arch(progress);
  }
}
