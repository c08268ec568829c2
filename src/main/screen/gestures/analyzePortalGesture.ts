/*
 * Fits a circle to pointer positions: the centre is their average, the radius their average
 * distance from it, and the sweep the sum of the small turns between neighbours, where turns in
 * opposite directions cancel. It needs at least one sample, since the averages divide by the
 * count.
 */
import { distance } from '@common/geometry/point';
import type { GlobalPoint } from '@common/geometry/spaces';
import { fullTurn, sum } from '@common/numbers';

const minimumRadius = 30;
const maximumRadius = 520;
const maximumRadiusVariation = 0.34;
const minimumDirectionConsistency = 0.82;
const minimumStepRadians = 0.002;

interface PortalGestureAnalysis {
  center: GlobalPoint;
  meanRadius: number;
  /** The net angle turned, whichever way. */
  sweepRadians: number;
  isCircleShaped: boolean;
}

export function analyzePortalGesture(samples: readonly GlobalPoint[]): PortalGestureAnalysis {
  const center = { x: mean(samples.map(({ x }) => x)), y: mean(samples.map(({ y }) => y)) };
  const radii = samples.map((sample) => distance(center, sample));
  const meanRadius = mean(radii);
  const spread = Math.sqrt(mean(radii.map((radius) => (radius - meanRadius) ** 2)));

  const angles = samples.map(({ x, y }) => Math.atan2(y - center.y, x - center.x));
  const steps = angles.map((angle, index) => shorterWayRound(angle - (angles[index - 1] ?? angle)));

  const isCircleShaped =
    meanRadius >= minimumRadius &&
    meanRadius <= maximumRadius &&
    spread <= maximumRadiusVariation * meanRadius &&
    directionConsistency(steps) >= minimumDirectionConsistency;
  return { center, meanRadius, sweepRadians: Math.abs(sum(steps)), isCircleShaped };
}

function mean(values: number[]): number {
  return sum(values) / values.length;
}

/**
 * A step from 3.1 to -3.1 radians reads as -6.2, though the pointer moved about 0.08 the other
 * way. Uncorrected, that one crossing would take a whole turn off the sweep.
 */
function shorterWayRound(radians: number): number {
  return Math.abs(radians) > Math.PI ? radians - Math.sign(radians) * fullTurn : radians;
}

/** The share of the steps that turn the way most of them do. */
function directionConsistency(steps: number[]): number {
  const clockwise = steps.filter((step) => step > minimumStepRadians).length;
  const anticlockwise = steps.filter((step) => step < -minimumStepRadians).length;
  // Nine steps against one give 0.9 and pass; eight against two give 0.8 and do not. With no
  // countable step the share is 0, not NaN.
  return Math.max(clockwise, anticlockwise) / (clockwise + anticlockwise || 1);
}
