import type { ScreenCapture } from '@main/screen/capture/screenCapture';

/** A 1280 × 720 screenshot of a display of twice that size, with no picture unless one is given. */
export function fakeCapture(overrides: Partial<ScreenCapture> = {}): ScreenCapture {
  return {
    imageData: Buffer.alloc(0),
    label: "user's screen (cursor is here)",
    screenNumber: 1,
    isCursorScreen: true,
    displayBounds: { x: 0, y: 0, width: 2560, height: 1440 },
    screenshotWidthInPixels: 1280,
    screenshotHeightInPixels: 720,
    ...overrides,
  };
}
