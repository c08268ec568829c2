/*
 * Converts points and rectangles between screenshot pixels, the points of one display and the
 * points of the whole desktop. Display space is the middle step: a screenshot point is scaled into
 * it, then shifted by the display's origin, and the way back undoes these in reverse. Nothing is
 * rounded or clamped, so results can be fractional or lie outside the display.
 */
import type { InSpace, Point } from './point';
import type { Rect, Size } from './rect';

/** Pixels of one display's screenshot: what the brain sees and writes. */
export interface ScreenshotPoint extends Point, InSpace<'screenshot'> {}
export interface ScreenshotRect extends Rect, InSpace<'screenshot'> {}

/** Points from the top-left corner of one display: what its overlay draws in. */
export interface DisplayPoint extends Point, InSpace<'display'> {}
export interface DisplayRect extends Rect, InSpace<'display'> {}

/** Points of the whole desktop: what the mouse and the windows use. */
export interface GlobalPoint extends Point, InSpace<'global'> {}
export interface GlobalRect extends Rect, InSpace<'global'> {}

/** What it takes to read a screenshot's pixels: the display that it shows, and its own size. */
export interface ScreenshotFrame {
  /**
   * Supplies the offset to the desktop and, with the screenshot's size, the scale of each axis.
   */
  displayBounds: GlobalRect;
  screenshotWidth: number;
  screenshotHeight: number;
}

export function displayToGlobal(point: DisplayPoint, displayBounds: GlobalRect): GlobalPoint {
  return { x: point.x + displayBounds.x, y: point.y + displayBounds.y };
}

export function globalToDisplay(point: GlobalPoint, displayBounds: GlobalRect): DisplayPoint {
  return { x: point.x - displayBounds.x, y: point.y - displayBounds.y };
}

export function screenshotToDisplay(point: ScreenshotPoint, frame: ScreenshotFrame): DisplayPoint {
  return {
    x: (point.x * frame.displayBounds.width) / frame.screenshotWidth,
    y: (point.y * frame.displayBounds.height) / frame.screenshotHeight,
  };
}

/**
 * The inverse of `screenshotToDisplay`. It divides by the display's size, so that must not be
 * zero.
 */
function displayToScreenshot(point: DisplayPoint, frame: ScreenshotFrame): ScreenshotPoint {
  return {
    x: (point.x * frame.screenshotWidth) / frame.displayBounds.width,
    y: (point.y * frame.screenshotHeight) / frame.displayBounds.height,
  };
}

export function screenshotToGlobal(point: ScreenshotPoint, frame: ScreenshotFrame): GlobalPoint {
  // Scaling comes first, because the display's origin is in desktop points, not in screenshot
  // pixels.
  return displayToGlobal(screenshotToDisplay(point, frame), frame.displayBounds);
}

export function globalToScreenshot(point: GlobalPoint, frame: ScreenshotFrame): ScreenshotPoint {
  return displayToScreenshot(globalToDisplay(point, frame.displayBounds), frame);
}

export function displayRectToGlobal(rect: DisplayRect, displayBounds: GlobalRect): GlobalRect {
  // The rectangle passes as its own top-left corner. A shift leaves its size alone, so that is
  // taken over as it is.
  return rectAt(displayToGlobal(rect, displayBounds), rect);
}

export function globalRectToDisplay(rect: GlobalRect, displayBounds: GlobalRect): DisplayRect {
  return rectAt(globalToDisplay(rect, displayBounds), rect);
}

export function screenshotRectToDisplay(rect: ScreenshotRect, frame: ScreenshotFrame): DisplayRect {
  // A size can be converted like a point because this step only multiplies and adds no offset: 100
  // by 50 pixels at scales 1.5 and 2 become 150 by 100.
  const extent = screenshotToDisplay({ x: rect.width, y: rect.height }, frame);
  return rectAt(screenshotToDisplay(rect, frame), { width: extent.x, height: extent.y });
}

export function displayRectToScreenshot(rect: DisplayRect, frame: ScreenshotFrame): ScreenshotRect {
  const extent = displayToScreenshot({ x: rect.width, y: rect.height }, frame);
  return rectAt(displayToScreenshot(rect, frame), { width: extent.x, height: extent.y });
}

/**
 * The result has no space of its own; the caller's return type names it, so corner and size must
 * already be in that space.
 */
function rectAt({ x, y }: Point, { width, height }: Size): Rect {
  return { x, y, width, height };
}
