import { distance, lerpPoint, type Point, translate } from '@common/geometry/point';
import { inflateRect, rectCenter, squareAround, unionOfRects } from '@common/geometry/rect';
import type { DisplayPoint, DisplayRect } from '@common/geometry/spaces';
import { lerp } from '@common/numbers';
import { settingsBoxCornerRadius } from '../boxMetrics';
import type { SettingsBoxPlan } from '../boxPlacement';
import { smoothSegment } from './curves';
import { type CellDivisionPose, closingPose, openingPose, pressedSeparation } from './poses';

const orbCoreRadius = 20;
const cellRadius = 24;
const glowMargin = 80;
const motherReach = 1.4 * cellRadius + glowMargin;
/** How far the pressed halves part, in cell radii, before they are round again. */
const wallReleaseSeparation = 0.7;

/** The real orb as it looks right now, which the mother copies so that the two can trade places unseen. */
export interface OrbLook {
  center: DisplayPoint;
  /** Points to a unit of the orb shader's space. */
  pixelsPerUnit: number;
  /** In points. */
  coreRadius: number;
  timeSeconds: number;
  swirlPhase: number;
  hover: number;
  level: number;
}

/** What the shader draws, in points of the display. */
export interface CellDivisionFrame {
  motherCenter: DisplayPoint;
  motherRadius: number;
  motherPresence: number;
  /** 1 while the mother is still, or again, the plain orb. */
  motherOrbLikeness: number;
  axis: Point;
  /** How flat the halves are cut where they meet. */
  wall: number;
  daughterCenter: DisplayPoint;
  daughterHalfSize: Point;
  daughterCorner: number;
  /** The softness of the join between the halves; 0 makes two cells. */
  blend: number;
  /** 0 while the halves share one pattern of light, 1 once each has its own. */
  lightSplit: number;
  glass: number;
  opacity: number;
  orbOpacity: number;
  orbLook: OrbLook;
}

/** Where the canvas has to lie to hold the box, the mother and their glow. */
export function divisionRegionFor({ boxRect }: SettingsBoxPlan, motherCenter: DisplayPoint): DisplayRect {
  const mother = squareAround(motherCenter, motherReach);
  const { x, y, width, height } = unionOfRects([inflateRect(boxRect, glowMargin), mother]);
  return { x: Math.floor(x), y: Math.floor(y), width: Math.ceil(width), height: Math.ceil(height) };
}

export function divisionFrameAt(progress: number, plan: SettingsBoxPlan, orbLook: OrbLook): CellDivisionFrame {
  return { ...frameFromPose(openingPose(progress, orbLook.timeSeconds), plan, orbLook), opacity: progress > 0 ? 1 : 0 };
}

export function closingFrameAt(elapsedMs: number, plan: SettingsBoxPlan, orbLook: OrbLook): CellDivisionFrame {
  const boxSeparation = distance(orbLook.center, rectCenter(plan.boxRect)) / cellRadiusFor(orbLook);
  return frameFromPose(closingPose(elapsedMs, orbLook.timeSeconds, boxSeparation), plan, orbLook);
}

/** The settled box, fading and growing a little in its place, with the orb left alone. */
export function reducedMotionFrameAt(
  progress: number,
  { boxRect, axis }: SettingsBoxPlan,
  orbLook: OrbLook,
): CellDivisionFrame {
  const scale = lerp(0.96, 1, progress);
  return {
    motherCenter: orbLook.center,
    motherRadius: orbCoreRadius,
    motherPresence: 0,
    motherOrbLikeness: 0,
    axis,
    wall: 0,
    daughterCenter: rectCenter(boxRect),
    daughterHalfSize: { x: (scale * boxRect.width) / 2, y: (scale * boxRect.height) / 2 },
    daughterCorner: settingsBoxCornerRadius,
    blend: 0,
    lightSplit: 1,
    glass: 1,
    opacity: progress,
    orbOpacity: 1,
    orbLook,
  };
}

function cellRadiusFor({ coreRadius }: OrbLook): number {
  return Math.max(cellRadius, 1.15 * coreRadius);
}

function frameFromPose(
  pose: CellDivisionPose,
  { boxRect, axis }: SettingsBoxPlan,
  orbLook: OrbLook,
): CellDivisionFrame {
  const { separationInRadii, growIn, shrinkBack, press } = pose;
  const fullRadius = cellRadiusFor(orbLook);
  const radius = lerp(orbLook.coreRadius, fullRadius, growIn);
  const breath = (phase: number) => 1 + 0.025 * pose.breathing * Math.sin(2.4 * orbLook.timeSeconds + phase);

  const separation = fullRadius * separationInRadii;
  const bud = translate(orbLook.center, axis.x * separation, axis.y * separation);
  const budRadius = radius * breath(2.1);
  const boxHalfSize = { x: boxRect.width / 2, y: boxRect.height / 2 };
  const daughterHalfSize = lerpPoint({ x: budRadius, y: budRadius }, boxHalfSize, pose.growth);
  const roundCorner = Math.min(daughterHalfSize.x, daughterHalfSize.y);

  return {
    motherCenter: orbLook.center,
    motherRadius: lerp(radius, orbLook.coreRadius, shrinkBack) * breath(0),
    motherPresence: pose.motherPresence,
    motherOrbLikeness: Math.max(1 - growIn, shrinkBack),
    axis,
    wall: press * (1 - smoothSegment(separationInRadii - pressedSeparation, 0, wallReleaseSeparation)),
    daughterCenter: lerpPoint(bud, rectCenter(boxRect), pose.travel),
    daughterHalfSize,
    daughterCorner: Math.min(roundCorner, lerp(roundCorner, settingsBoxCornerRadius, pose.cornering)),
    blend: fullRadius * lerp(1, 0.15, pose.pinch) * (1 - press) * growIn,
    lightSplit: smoothSegment(separationInRadii, 0, 1),
    glass: pose.glass,
    opacity: 1,
    orbOpacity: pose.orbOpacity,
    orbLook,
  };
}
