import type { DisplayRect, ScreenshotRect } from '@common/geometry/spaces';
import type { ScreenCapture } from '../capture/screenCapture';

/** A line of text or a control, which the brain names by "#" and its id. */
export interface ScreenMapItem {
  id: number;
  text: string;
  /** Only a control has one: "button", "field", "link" and so on. */
  role?: string;
  screenshot: ScreenshotRect;
  local: DisplayRect;
}

/** What is on one display, numbered from 1. */
export interface ScreenMap {
  capture: ScreenCapture;
  items: ScreenMapItem[];
  readMs: number;
}
