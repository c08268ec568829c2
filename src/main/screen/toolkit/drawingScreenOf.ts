/*
 * Turns a screen capture and its map items into the record that drawing works from, with item
 * frames in screenshot coordinates and an empty role left out altogether.
 */
import { displayKeyFor } from '@common/geometry/displayKey';
import type { DrawingScreen } from '@main/drawing/drawingScreen';
import { freeRegionOf } from '../capture/freeRegion';
import { type ScreenCapture, screenshotFrameOf } from '../capture/screenCapture';
import { toneOfRegion } from '../capture/tone';
import type { ScreenMapItem } from '../map/screenMap';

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
    // Computed on each call, so the returned record keeps the capture in memory.
    toneAt: (rect) => toneOfRegion(capture, rect),
  };
}
