import type { Size } from '@common/geometry/rect';
import { desktop } from '@platform/desktop';
import type { ScreenCapture } from './screenCapture';

/** Four bytes a pixel, in the order blue, green, red, alpha; rows from the top. */
export interface Bitmap extends Size {
  pixels: Uint8Array;
}

const bytesPerPixel = 4;
const bitmapByCapture = new WeakMap<ScreenCapture, Bitmap | null>();

/** Decoded at most once for each capture; null when it does not decode. */
export function bitmapOf(capture: ScreenCapture): Bitmap | null {
  const known = bitmapByCapture.get(capture);
  if (known !== undefined) return known;
  const image = desktop().images.fromBuffer(capture.imageData);
  const bitmap = image && { pixels: image.toBitmap(), width: image.width, height: image.height };
  bitmapByCapture.set(capture, bitmap);
  return bitmap;
}

/** From 0 to 255. Weighted in whole numbers, so that a grey's luma is exactly its shade. */
export function lumaAt({ pixels, width }: Bitmap, x: number, y: number): number {
  const offset = (y * width + x) * bytesPerPixel;
  return (11 * (pixels[offset] ?? 0) + 59 * (pixels[offset + 1] ?? 0) + 30 * (pixels[offset + 2] ?? 0)) / 100;
}
