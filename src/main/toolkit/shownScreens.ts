import { displayKeyFor } from '@common/geometry/displayKey';
import { clampPointToRect, rectCenter } from '@common/geometry/rect';
import { type GlobalPoint, type ScreenshotPoint, screenshotToGlobal } from '@common/geometry/spaces';
import { type ScreenCapture, screenshotFrameOf } from '@main/screen/capture/screenCapture';
import type { ScreenMap, ScreenMapItem } from '@main/screen/map/screenMap';
import type { ScreenToolHost } from './toolkitHost';

interface PointInput {
  ref?: string;
  x?: number;
  y?: number;
  screen?: number;
}

export interface ToolPoint {
  capture: ScreenCapture;
  screenshot: ScreenshotPoint;
  global: GlobalPoint;
  /** The screen-map item whose centre this is. Without one, the point is the brain's estimate. */
  item: ScreenMapItem | null;
}

/** Reads the brain's screen numbers, references and pixels against what it was shown. */
export class ShownScreens {
  /** The map that went up with the turn. A fresh look numbers the items anew, but the brain never sees those numbers. */
  screenMap: ScreenMap | null = null;

  constructor(private readonly host: Pick<ScreenToolHost, 'getLatestScreenCaptures'>) {}

  resolveCapture(screenNumber?: number): ScreenCapture {
    const capture = pickCapture(this.host.getLatestScreenCaptures(), screenNumber);
    if (!capture) throw new Error('No screenshot available yet. Call look_at_screen first.');
    return capture;
  }

  itemsOn({ displayBounds }: ScreenCapture): ScreenMapItem[] {
    const map = this.screenMap;
    return map && displayKeyFor(map.capture.displayBounds) === displayKeyFor(displayBounds) ? map.items : [];
  }

  /** A reference that names nothing falls back to the coordinates. */
  pointInput({ ref, x, y, screen }: PointInput, toolName: string): ToolPoint {
    const capture = this.resolveCapture(screen);
    // A fresh look may number the displays anew, while the items stay on the display that they were read from.
    const meansMapScreen = screen === undefined || screen === this.screenMap?.capture.screenNumber;
    for (const candidate of meansMapScreen ? this.host.getLatestScreenCaptures() : [capture]) {
      const item = this.screenMapItem(candidate, ref);
      if (item) return toolPoint(candidate, rectCenter(item.screenshot), item);
    }
    if (x === undefined || y === undefined) throw new Error(`${toolName} needs x and y, or a ref from the screen map`);
    return toolPoint(capture, { x, y }, null);
  }

  private screenMapItem(capture: ScreenCapture, ref: string | undefined): ScreenMapItem | undefined {
    const id = parseRef(ref);
    return this.itemsOn(capture).find((item) => item.id === id);
  }
}

function toolPoint(capture: ScreenCapture, screenshot: ScreenshotPoint, item: ScreenMapItem | null): ToolPoint {
  return { capture, screenshot, global: mapPoint(capture, screenshot), item };
}

/** The screenshot labelled with that number, else the pointer's. */
export function pickCapture(captures: ScreenCapture[], screenNumber?: number): ScreenCapture | undefined {
  return (
    captures.find((capture) => capture.screenNumber === screenNumber) ??
    captures.find((capture) => capture.isCursorScreen) ??
    captures[0]
  );
}

/** A point beyond the screenshot comes to lie on its edge. */
export function mapPoint(capture: ScreenCapture, point: ScreenshotPoint): GlobalPoint {
  const frame = screenshotFrameOf(capture);
  const screenshot = { x: 0, y: 0, width: frame.screenshotWidth, height: frame.screenshotHeight };
  return screenshotToGlobal(clampPointToRect(point, screenshot), frame);
}

function parseRef(ref = ''): number | null {
  const digits = /^#?\s*(\d{1,4})$/.exec(ref.trim())?.[1];
  return digits ? Number(digits) : null;
}
