/*
 * Calls a region light or dark by the average luma of a grid of samples, taken from the capture's
 * decoded bitmap.
 */
import type { ScreenshotRect } from '@common/geometry/spaces';
import { type Bitmap, bitmapOf, lumaAt } from './bitmap';
import type { ScreenCapture } from './screenCapture';

type Tone = 'light' | 'dark';

const lightAboveLuma = 150;
const aimedSampleCount = 4000;

/** What cannot be seen counts as dark. */
export function toneOfRegion(capture: ScreenCapture, rect: ScreenshotRect): Tone {
  const bitmap = bitmapOf(capture);
  return bitmap ? toneOfBitmapRegion(bitmap, rect) : 'dark';
}

export function toneOfBitmapRegion(bitmap: Bitmap, rect: ScreenshotRect): Tone {
  const left = Math.max(0, Math.floor(rect.x));
  const top = Math.max(0, Math.floor(rect.y));
  // A region without width or height still covers a pixel, so a mere point has a tone.
  const right = Math.min(bitmap.width, Math.ceil(rect.x + Math.max(1, rect.width)));
  const bottom = Math.min(bitmap.height, Math.ceil(rect.y + Math.max(1, rect.height)));
  if (right <= left || bottom <= top) return 'dark';

  // Keeps the work about equal for large regions: 400x250 gives a step of 5 and 80 * 50 = 4000
  // samples.
  const step = Math.max(1, Math.round(Math.sqrt(((right - left) * (bottom - top)) / aimedSampleCount)));
  let total = 0;
  let sampleCount = 0;
  for (let y = top; y < bottom; y += step) {
    for (let x = left; x < right; x += step) {
      total += lumaAt(bitmap, x, y);
      sampleCount++;
    }
  }
  // The check for an empty region above guarantees at least one sample, so this never divides by
  // zero.
  return total / sampleCount > lightAboveLuma ? 'light' : 'dark';
}
