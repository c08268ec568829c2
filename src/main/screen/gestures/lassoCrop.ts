/*
 * Turns the box around a lasso into a JPEG for the brain: the box is widened by a margin,
 * captured, shrunk to a maximum long edge and encoded. Each way of failing ends in null, so
 * callers need no catch.
 */
import { errorMessage } from '@common/errors';
import { inflateRect, roundRect, type Size } from '@common/geometry/rect';
import type { GlobalRect } from '@common/geometry/spaces';
import type { EncodedImage } from '@main/brain/messages';
import { fitLongEdge } from '../capture/fitImage';
import { captureRegion } from '../capture/regionCapture';
import type { ScreencaptureRun } from '../macos/screencapture';
import { screenProbes } from '../probes/screenProbes';

const cropMargin = 12;
const maximumLongEdge = 1200;
const cropJPEGQuality = 85;
const cropRun: ScreencaptureRun = { folderPrefix: 'pavu-lasso-', fileName: 'crop.png', timeoutMs: 2500 };

export type LassoCrop = EncodedImage & Size;

/** A full-size picture of what was circled. Never fails: the question can go without it. */
export async function captureLassoCrop(bounds: GlobalRect): Promise<LassoCrop | null> {
  if (!screenProbes()) return null;
  try {
    // The margin goes on both sides, so a box 60 wide becomes 84. The await must stay inside the
    // try, or a rejected capture would reach the caller.
    const image = await captureRegion(roundRect(inflateRect(bounds, cropMargin)), cropRun);
    if (!image) return null;
    const fitted = fitLongEdge(image, maximumLongEdge, 'good');
    const base64Data = fitted.toJPEG(cropJPEGQuality).toString('base64');
    // The size is that of the scaled picture, not of the bounds passed in.
    return { base64Data, mimeType: 'image/jpeg', width: fitted.width, height: fitted.height };
  } catch (error) {
    console.warn('⚠️ Could not capture the circled area:', errorMessage(error));
    return null;
  }
}
