import type { GlobalRect, ScreenshotFrame } from '@common/geometry/spaces';

/** One display's screenshot. It never changes, and caches know it by its identity. */
export interface ScreenCapture {
  /** A JPEG, encoded when it is first read: many captures are only measured and never sent. */
  readonly imageData: Buffer;
  /** The words by which the brain knows this screen. */
  readonly label: string;
  /** The number in the label. A display that gave no picture keeps its number, so this is not the place in a list. */
  readonly screenNumber: number;
  readonly isCursorScreen: boolean;
  readonly displayBounds: GlobalRect;
  readonly screenshotWidthInPixels: number;
  readonly screenshotHeightInPixels: number;
}

/** For the conversions between the capture's pixels and points. */
export function screenshotFrameOf(capture: ScreenCapture): ScreenshotFrame {
  return {
    displayBounds: capture.displayBounds,
    screenshotWidth: capture.screenshotWidthInPixels,
    screenshotHeight: capture.screenshotHeightInPixels,
  };
}
