import { errorMessage } from '@common/errors';
import type { ScreenshotRect } from '@common/geometry/spaces';
import { findFreeRegion } from './freeRegion';
import type { ScreenCapture } from './screenCapture';

const freeRegions = new WeakMap<ScreenCapture, ScreenshotRect | null>();

/** The first call for a capture encodes and scans the whole picture, so it is best made while the user still speaks. */
export function freeRegionOf(capture: ScreenCapture): ScreenshotRect | null {
  try {
    if (!freeRegions.has(capture)) freeRegions.set(capture, findFreeRegion(capture));
  } catch (error) {
    console.warn('⚠️ Could not look for empty space on screen:', errorMessage(error));
  }
  return freeRegions.get(capture) ?? null;
}
