import { clamp01 } from '@common/numbers';

/** How far `value` has come from `start` to `end`, from 0 to 1. */
export function segment(value: number, start: number, end: number): number {
  return clamp01((value - start) / (end - start));
}

function smootherstep(share: number): number {
  return share ** 3 * (share * (6 * share - 15) + 10);
}

export function smoothSegment(value: number, start: number, end: number): number {
  return smootherstep(segment(value, start, end));
}

/** A spring that is let go at 0, overshoots, and is at rest at 1. */
export function springFromRest(share: number, dampingRatio: number, angularFrequency: number): number {
  const decay = dampingRatio * angularFrequency;
  const swing = angularFrequency * Math.sqrt(1 - dampingRatio ** 2);
  return fromRestToRest(
    share,
    (time) => 1 - Math.exp(-decay * time) * (Math.cos(swing * time) + (decay / swing) * Math.sin(swing * time)),
  );
}

/** Like a spring, without the overshoot. */
export function criticallyDampedFromRest(share: number, angularFrequency: number): number {
  return fromRestToRest(share, (time) => 1 - Math.exp(-angularFrequency * time) * (1 + angularFrequency * time));
}

const onsetSoftness = 0.08;
const slopeStep = 0.0001;

/** A real spring starts with a jolt and never quite arrives: this softens its start and takes out what is left at the end. */
function fromRestToRest(share: number, response: (time: number) => number): number {
  const softened = (time: number) => response((time ** 2 / (time + onsetSoftness)) * (1 + onsetSoftness));
  const time = clamp01(share);
  const endOffset = 1 - softened(1);
  const endVelocity = (softened(1) - softened(1 - slopeStep)) / slopeStep;
  return softened(time) + endOffset * smootherstep(time) - endVelocity * time ** 3 * (time - 1);
}
