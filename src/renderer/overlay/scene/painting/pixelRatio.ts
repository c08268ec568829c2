import { rectArea, type Size } from '@common/geometry/rect';
import { clamp } from '@common/numbers';

const movingPixelRatio = 1.5;
const stillPixelRatio = 2;
const minimumPixelRatio = 0.5;
const pixelBudget = 4_500_000;

/** The pixels drawn for each point. The budget holds for a stage of any size, even below the usual least ratio. */
export function ratioFor(size: Size, deviceRatio: number, isMoving: boolean): number {
  const wanted = clamp(deviceRatio, minimumPixelRatio, isMoving ? movingPixelRatio : stillPixelRatio);
  return Math.min(wanted, Math.sqrt(pixelBudget / rectArea(size)));
}
