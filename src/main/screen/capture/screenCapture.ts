import type { ScreenshotFrame } from '@common/geometry/spaces';
import type { TurnScreen } from '@main/brain/turn/turnInput';

/** One display's screenshot. It never changes, and caches know it by its identity. */
export interface ScreenCapture extends TurnScreen {
  readonly isCursorScreen: boolean;
}

/** For the conversions between the capture's pixels and points. */
export function screenshotFrameOf(capture: ScreenCapture): ScreenshotFrame {
  return {
    displayBounds: capture.displayBounds,
    screenshotWidth: capture.screenshotWidthInPixels,
    screenshotHeight: capture.screenshotHeightInPixels,
  };
}
