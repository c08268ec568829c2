/*
 * Plans the orb's curved flights and reads positions off them. `planFlight` fixes the curve, start
 * time and duration once; `flightPositionAt` then gives the point for a progress from 0 to 1.
 * Neither keeps state, so the caller holds the plan, works out the progress and calls `onArrive`.
 */
import { easeInOutCubic } from '@common/easing';
import { distance, lerpPoint, type Point } from '@common/geometry/point';
import { clamp } from '@common/numbers';

const arcLiftShare = 0.22;
const maximumArcLift = 120;
const liftRaiseShare = 0.4;
const flightPointsPerMs = 1.1;
const minimumFlightMs = 520;
const maximumFlightMs = 1150;

export interface FlightOptions {
  durationMs?: number;
  onArrive?: () => void;
}

/** A flight along a quadratic Bézier curve. */
export interface OrbFlight {
  startPosition: Point;
  controlPoint: Point;
  endPosition: Point;
  startTimeMs: number;
  durationMs: number;
  onArrive?: () => void;
}

/** An arc that bows to the right of the direction of travel and a little upward, like a thrown ball. */
export function planFlight(from: Point, to: Point, startTimeMs: number, options: FlightOptions): OrbFlight {
  // Must be above zero, because the control point divides by it; `OrbMotion.flyTo` plans no flight
  // under 2 points.
  const length = distance(from, to);
  // For 1100 points to the right the lift is capped at 120, so the control point lies 120 - 0.4 *
  // 120 = 72 points below the line and the curve's middle 36.
  const lift = Math.min(arcLiftShare * length, maximumArcLift);
  return {
    startPosition: { x: from.x, y: from.y },
    controlPoint: {
      x: (from.x + to.x) / 2 - ((to.y - from.y) / length) * lift,
      y: (from.y + to.y) / 2 + ((to.x - from.x) / length) * lift - liftRaiseShare * lift,
    },
    endPosition: { x: to.x, y: to.y },
    startTimeMs,
    durationMs: options.durationMs ?? clamp(length / flightPointsPerMs, minimumFlightMs, maximumFlightMs),
    onArrive: options.onArrive,
  };
}

export function flightPositionAt({ startPosition, controlPoint, endPosition }: OrbFlight, progress: number): Point {
  const eased = easeInOutCubic(progress);
  return lerpPoint(lerpPoint(startPosition, controlPoint, eased), lerpPoint(controlPoint, endPosition, eased), eased);
}
