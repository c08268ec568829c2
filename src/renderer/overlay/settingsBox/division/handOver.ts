import type { Point } from '@common/geometry/point';
import { clamp, clamp01, lerp } from '@common/numbers';
import { smoothSegment } from './curves';
import type { CellDivisionFrame } from './frames';

const handOverDurationMs = 380;
const handOverCarryMs = 110;

/** The last frame drawn and the one before it, which together tell where everything was heading. */
export interface FrameMotion {
  frame: CellDivisionFrame;
  previous: CellDivisionFrame;
  stepMs: number;
}

export function isHandOverDone(elapsedMs: number): boolean {
  return elapsedMs >= handOverDurationMs;
}

/** After a reversal the old motion carries on and dies out while the new one takes over, so that nothing jumps. */
export function blendHandOver(target: CellDivisionFrame, from: FrameMotion, elapsedMs: number): CellDivisionFrame {
  if (isHandOverDone(elapsedMs)) return target;
  const carriedMs = handOverCarryMs * (1 - Math.exp(-elapsedMs / handOverCarryMs));
  const weight = smoothSegment(elapsedMs, 0, handOverDurationMs);

  const mix = (read: (frame: CellDivisionFrame) => number) => {
    const velocity = (read(from.frame) - read(from.previous)) / from.stepMs;
    return lerp(read(from.frame) + velocity * carriedMs, read(target), weight);
  };
  const mixPoint = (read: (frame: CellDivisionFrame) => Point) => ({
    x: mix((frame) => read(frame).x),
    y: mix((frame) => read(frame).y),
  });
  // Carried on from a fast change, a share would leave its range and a size would turn inside out.
  const mixShare = (read: (frame: CellDivisionFrame) => number) => clamp01(mix(read));
  const halfSize = mixPoint((frame) => frame.daughterHalfSize);
  const daughterHalfSize = { x: Math.max(1, halfSize.x), y: Math.max(1, halfSize.y) };
  const corner = mix((frame) => frame.daughterCorner);

  return {
    ...target,
    motherRadius: mix((frame) => frame.motherRadius),
    motherPresence: mixShare((frame) => frame.motherPresence),
    wall: mixShare((frame) => frame.wall),
    daughterCenter: mixPoint((frame) => frame.daughterCenter),
    daughterHalfSize,
    daughterCorner: clamp(corner, 0, Math.min(daughterHalfSize.x, daughterHalfSize.y)),
    blend: mix((frame) => frame.blend),
    glass: mixShare((frame) => frame.glass),
    orbOpacity: mixShare((frame) => frame.orbOpacity),
  };
}
