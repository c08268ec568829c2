import type { ScreenTone } from '@common/drawing/screenMark';
import type { Point } from '@common/geometry/point';
import { type ScreenshotFrame, type ScreenshotRect, screenshotToDisplay } from '@common/geometry/spaces';
import type { ScreenItem } from './protocol';

/** The screen that a drawing goes on, as the brain saw it. */
export interface DrawingScreen extends ScreenshotFrame {
  displayKey: string;
  /** The largest empty area. */
  freeRegion: ScreenshotRect | null;
  items: ScreenItem[];
  toneAt(rect: ScreenshotRect): ScreenTone;
}

/** Display points to a screenshot pixel, across and down. */
export function scaleOf(screen: DrawingScreen): Point {
  return screenshotToDisplay({ x: 1, y: 1 }, screen);
}

/** A drawing is worth showing even where the screen under it cannot be measured. */
export function toneIfKnown(screen: DrawingScreen, rect: ScreenshotRect): ScreenTone | undefined {
  try {
    return screen.toneAt(rect);
  } catch {
    return undefined;
  }
}
