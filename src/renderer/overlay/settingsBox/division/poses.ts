import { arch } from '@common/easing';
import { lerp } from '@common/numbers';
import { criticallyDampedFromRest, segment, smoothSegment, springFromRest } from './curves';

export const openDurationMs = 2700;
export const closingDurationMs = 1360;
const closingPressedAtMs = 880;
const closingFuseStartMs = 1010;
const openingPressedAt = 0.48;

/** What each stage of the opening adds to the distance between the halves, in cell radii. */
const separationBy = { elongation: 1.3, pinch: 0.45, press: 0.07, split: 1.08 };
export const pressedSeparation = separationBy.elongation + separationBy.pinch + separationBy.press;

/** One moment of the choreography. Every channel but the first runs from 0 to 1; springs overshoot a little. */
export interface CellDivisionPose {
  /** From the mother's centre to the bud's. */
  separationInRadii: number;
  /** The waist narrows. */
  pinch: number;
  /** The halves press flat against a shared wall. */
  press: number;
  /** Both grow from the orb's radius to a cell's. */
  growIn: number;
  /** The mother returns to the orb's radius. */
  shrinkBack: number;
  breathing: number;
  /** The daughter moves from the bud's place to the box's. */
  travel: number;
  /** The daughter grows to the box's size. */
  growth: number;
  /** The daughter goes from round to the box's corners. */
  cornering: number;
  /** The living light gives way to the box's background. */
  glass: number;
  motherPresence: number;
  /** Of the real orb, which trades places with the mother while the two look alike. */
  orbOpacity: number;
}

export function openingPose(progress: number, timeSeconds: number, hasTremor = true): CellDivisionPose {
  const over = (start: number, end: number) => smoothSegment(progress, start, end);
  const pinch = over(0.22, 0.4);
  const press = over(0.36, openingPressedAt);
  return {
    separationInRadii:
      separationBy.elongation * over(0.04, 0.3) +
      separationBy.pinch * pinch +
      separationBy.press * press +
      (hasTremor ? tremor(segment(progress, 0.46, 0.53), timeSeconds) : 0) +
      separationBy.split * springFromRest(segment(progress, 0.52, 0.7), 0.55, 10.5),
    pinch,
    press,
    growIn: over(0, 0.135),
    shrinkBack: over(0.7, 0.8),
    breathing: over(0.05, 0.15) * (1 - over(0.7, 0.78)),
    travel: springFromRest(segment(progress, 0.7, 0.95), 0.7, 10),
    growth: springFromRest(segment(progress, 0.73, 0.97), 0.78, 10),
    cornering: over(0.8, 0.95),
    glass: over(0.84, 0.96),
    motherPresence: 1 - over(0.81, 0.82),
    orbOpacity: 1 - over(0, 0.01) + over(0.8, 0.81),
  };
}

/** The box glides home along the axis and rounds into a cell; the fusion is the opening's beginning run backward. */
export function closingPose(elapsedMs: number, timeSeconds: number, boxSeparationInRadii: number): CellDivisionPose {
  const over = (startMs: number, endMs: number) => smoothSegment(elapsedMs, startMs, endMs);
  if (elapsedMs >= closingFuseStartMs) {
    const fusion = over(closingFuseStartMs, closingDurationMs);
    return { ...openingPose(openingPressedAt * (1 - fusion), timeSeconds, false), breathing: 0 };
  }

  const glide = criticallyDampedFromRest(segment(elapsedMs, 0, closingPressedAtMs), 6);
  return {
    separationInRadii:
      lerp(Math.max(boxSeparationInRadii, pressedSeparation), pressedSeparation, glide) +
      tremor(segment(elapsedMs, 840, closingFuseStartMs), timeSeconds),
    pinch: 1,
    press: 1,
    growIn: 1,
    shrinkBack: 1 - over(330, 700),
    breathing: 0,
    travel: 0,
    growth: 1 - criticallyDampedFromRest(segment(elapsedMs, 0, 700), 7),
    cornering: 1 - over(30, 480),
    glass: 1 - over(0, 290),
    motherPresence: over(300, 315),
    orbOpacity: 1 - over(315, 330),
  };
}

/** The shiver of the halves while they are pressed together. */
function tremor(share: number, timeSeconds: number): number {
  return 0.015 * arch(share) ** 2 * Math.sin(31 * timeSeconds);
}

type Moment = Record<'progress' | 'closingMs', number>;

/** The stages that both directions pass through, by which a reversal finds its place in the other. */
const matchingMoments: readonly Moment[] = [
  { progress: 1, closingMs: 0 },
  { progress: 0.7, closingMs: 600 },
  { progress: 0.52, closingMs: closingPressedAtMs },
  { progress: openingPressedAt, closingMs: closingFuseStartMs },
  { progress: 0, closingMs: closingDurationMs },
];

export function closingMsForOpeningProgress(progress: number): number {
  return interpolateMoments(progress, 'progress', 'closingMs');
}

export function openingProgressForClosingMs(elapsedMs: number): number {
  return interpolateMoments(elapsedMs, 'closingMs', 'progress');
}

function interpolateMoments(value: number, from: keyof Moment, to: keyof Moment): number {
  let previous: Moment | undefined;
  for (const moment of matchingMoments.toSorted((first, second) => first[from] - second[from])) {
    if (value <= moment[from]) {
      return previous ? lerp(previous[to], moment[to], segment(value, previous[from], moment[from])) : moment[to];
    }
    previous = moment;
  }
  return previous?.[to] ?? 0;
}
