/*
 * Provides the move and animate calls, which turn loosely typed options into queued ops. A handle
 * may stand for several ids, and each op names one target. Options are read once per call, before
 * the loop over targets, so those targets share the same change or motion.
 */
import type { PartMotion } from '@common/drawing/scenePart';
import { isFiniteNumber } from '@common/numbers';
import { maximumMoveSecs, motionPeriodRange } from '../../protocol';
import { idsOf, numberOr, numberWithin, type Options, optionsOf, pointOf } from '../arguments';
import { rad } from '../arithmetic';
import type { OpQueue } from '../opQueue';
import { axisVector, vec3 } from './vectors';

export function motionGlobals(queue: OpQueue) {
  return {
    move(handle: unknown, given: unknown): void {
      const options = optionsOf(given);
      const rotation = options.rot ?? options.rotation;
      // A place may be a coordinate list or another part's handle. A missing rotation stays
      // undefined, so it isn't mistaken for a turn back to zero.
      const change = {
        secs: numberWithin(options.secs ?? options.duration, 1, 0, maximumMoveSecs),
        to: coordinatesIn(options.to) ?? placeOf(optionsOf(options.to)),
        by: coordinatesIn(options.by),
        rotation: rotation === undefined || rotation === null ? undefined : vec3(rotation),
      };
      // The splice below cuts this list to its first id and returns the rest, so its length tells
      // whether copies were left out. With by alone it never runs.
      const targets = idsOf(handle);
      // Given one place or one angle, they would end up inside each other.
      if ((change.to || change.rotation) && targets.splice(1).length > 0)
        queue.note('to and rot moved only the first copy; by moves them all');
      for (const target of targets) queue.emit({ op: 'move', target, ...change });
    },
    animate(handle: unknown, options: unknown): void {
      const motion = motionFrom(optionsOf(options));
      for (const target of idsOf(handle)) {
        // Options that name no known motion queue nothing but a note.
        if (Object.keys(motion).length > 0) queue.emit({ op: 'animate', target, motion });
        else queue.note('animate takes spin, orbit, oscillate, swing, pulse or bob');
      }
    },
  };
}

function coordinatesIn(list: unknown): number[] | undefined {
  // A list of two numbers stays two long: no z is made up for it.
  return Array.isArray(list) ? list.filter(isFiniteNumber).slice(0, 3) : undefined;
}

/** Where a part or a thing on a card stands, whether its handle is of this turn or was kept from an earlier one. */
function placeOf(handle: Options): number[] | undefined {
  const point = pointOf(handle);
  // A pos on the handle wins over the point found from its other fields.
  if (!point || handle.pos) return coordinatesIn(handle.pos);
  return isFiniteNumber(handle.z) ? [...point, handle.z] : point;
}

function waveOf({ amount, period }: Options, usualAmount: number, usualPeriod: number) {
  // The period is held to the protocol's range, while the amount has no limits here.
  return { amount: numberOr(amount, usualAmount), period: numberWithin(period, usualPeriod, ...motionPeriodRange) };
}

function motionFrom({ spin, orbit, oscillate, swing, pulse, bob, axis: sharedAxis }: Options): PartMotion {
  const motion: PartMotion = {};
  // Zero is let through as a real speed, unlike an orbit of 0, which counts as not given.
  if (spin || spin === 0) {
    const { axis, speed } = optionsOf(spin);
    // The option may be the speed itself or an object: spin 0.5 gives 0.5, {speed: 2} gives 2 and
    // {} gives 0.25. The shared axis serves spin and no other motion.
    motion.spin = { axis: axisVector(axis ?? sharedAxis), speed: numberOr(spin, numberOr(speed, 0.25)) };
  }
  if (orbit) {
    const { center, around, axis, speed } = optionsOf(orbit);
    motion.orbit = {
      center: vec3(center ?? around),
      axis: axisVector(axis),
      speed: numberOr(orbit, numberOr(speed, 0.1)),
    };
  }
  if (oscillate) {
    const fields = optionsOf(oscillate);
    motion.oscillate = { axis: axisVector(fields.axis), ...waveOf(fields, 0.2, 1.5), phase: numberOr(fields.phase, 0) };
  }
  if (swing) {
    const fields = optionsOf(swing);
    const { amount, period } = waveOf(fields, 20, 1.6);
    const axis = axisVector(fields.axis, [0, 0, 1]);
    // Both degrees and amount are angles in degrees, and degrees wins. The usual 20 becomes about
    // 0.35 radians.
    motion.swing = { axis, amount: rad(numberOr(fields.degrees, amount)), period, phase: numberOr(fields.phase, 0) };
  }
  // Pulse and bob have no axis or phase, so the wave is the whole motion.
  if (pulse) motion.pulse = waveOf(optionsOf(pulse), 0.08, 1.2);
  if (bob) motion.bob = waveOf(optionsOf(bob), 0.08, 2.4);
  return motion;
}
