import { rectArea, type Size } from '@common/geometry/rect';
import { clamp } from '@common/numbers';

const movingPixelRatio = 1.5;
const stillPixelRatio = 2;
const minimumPixelRatio = 0.5;
const pixelBudget = 4_500_000;
/** A kit has up to 4, and a solid block of 500 cubes 9. */
const layerBudget = 24;
const leastLayeredShare = 0.15;

/**
 * The pixels drawn for each point. The budget holds for a stage of any size, even below the usual least ratio,
 * and a model that paints each pixel very many times gets fewer of them.
 */
export function ratioFor(size: Size, deviceRatio: number, isMoving: boolean, layers = 1): number {
  const wanted = clamp(deviceRatio, minimumPixelRatio, isMoving ? movingPixelRatio : stillPixelRatio);
  // In whole doublings, so that the canvas is not made anew each time that a part is added.
  const excess = 2 ** Math.ceil(Math.log2(Math.max(1, layers / layerBudget)));
  return Math.min(wanted, Math.sqrt(pixelBudget / rectArea(size))) * Math.max(leastLayeredShare, excess ** -0.5);
}
