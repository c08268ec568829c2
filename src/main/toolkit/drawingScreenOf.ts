/*
 * Combines a capture and its map items into the screen description that a drawing works from, with
 * item boxes taken from their screenshot coordinates.
 */
import { displayKeyFor } from '@common/geometry/displayKey';
import type { DrawingScreen } from '@main/drawing/drawingScreen';
import { freeRegionOf } from '@main/screen/capture/freeRegion';
import { type ScreenCapture, screenshotFrameOf } from '@main/screen/capture/screenCapture';
import { toneOfRegion } from '@main/screen/capture/tone';
import type { ScreenMapItem } from '@main/screen/map/screenMap';

/**
 * An item without a role gets no `role` key at all.
 */
export function drawingScreenOf(capture: ScreenCapture, items: ScreenMapItem[]): DrawingScreen {
  return {
    displayKey: displayKeyFor(capture.displayBounds),
    ...screenshotFrameOf(capture),
    freeRegion: freeRegionOf(capture),
    items: items.map(({ id, text, role, screenshot: { x, y, width: w, height: h } }) => ({
      id,
      text,
      ...(role && { role }),
      x,
      y,
      w,
      h,
    })),
    // Bound to this capture, and worked out only when a rectangle is asked for.
    toneAt: (rect) => toneOfRegion(capture, rect),
  };
}
