/*
 * Collects the screenshots of a recording and uses them to name what each click hit. A click
 * either shares the latest screen map, if that is recent and of the same display, or takes a new
 * screenshot and starts reading a map from it. The label is written into the click object itself
 * once the map is read, so the caller's event gains its target later. Clicks refer to screenshots
 * by index, which thinning has to keep in step with the list.
 */
import { errorMessage } from '@common/errors';
import { type GlobalRect, globalToDisplay } from '@common/geometry/spaces';
import type { ScreenCapture } from '@main/screen/capture/screenCapture';
import { captureAllScreensAsJPEG } from '@main/screen/capture/screenshots';
import { readScreenMap } from '@main/screen/map/readScreenMap';
import type { ScreenMap } from '@main/screen/map/screenMap';
import { desktop } from '@platform/desktop';
import type { ClickEvent, DemonstrationCapture } from '../demonstration';
import { labelClick } from './labelClick';

const captureThrottleMs = 400;
const screenMapReuseMs = 2500;
const maximumCaptures = 40;

interface ScreenMapRead {
  at: number;
  displayBounds: GlobalRect;
  screenMap: Promise<ScreenMap | null>;
}

/** The screenshots of one demonstration, and what they tell about its clicks. */
export class CaptureReel {
  captures: DemonstrationCapture[] = [];
  private readonly clicksWithCapture: ClickEvent[] = [];
  private lastCaptureAt = 0;
  private latestScreenMap: ScreenMapRead | null = null;

  /** Of the display under the pointer. Never fails. */
  async takeCapture(label: string, click?: ClickEvent): Promise<ScreenCapture | null> {
    // Set before the wait, so a capture that is still running or fails holds back the next click's
    // capture as well.
    this.lastCaptureAt = Date.now();
    try {
      const [capture] = await captureAllScreensAsJPEG();
      if (!capture) return null;
      const { imageData: jpeg, screenshotWidthInPixels: width, screenshotHeightInPixels: height } = capture;
      this.captures.push({ label, jpeg, width, height });
      // Has to come before the thinning, which rewrites the indexes of the clicks attached so far,
      // this one included.
      if (click) this.attachNewestCapture(click);
      this.thinCapturesIfNeeded();
      return capture;
    } catch (error) {
      console.warn('⚠️ Watching: could not capture the screen:', errorMessage(error));
      return null;
    }
  }

  /** Called as the button goes down, so that the screen is still as the user saw it. */
  async labelAndCapture(click: ClickEvent, clickNumber: number): Promise<void> {
    // Read before anything is awaited, since the pointer may have moved on by the time the
    // screenshot is there.
    const point = desktop().displays.cursorPoint();
    const displayBounds = desktop().displays.nearestPoint(point).bounds;

    let read = this.reusableScreenMap(click.at, displayBounds);
    if (read) {
      this.attachNewestCapture(click);
    } else {
      // Such a click stays without a screenshot and a target. The capture at the start counts here
      // too.
      if (click.at - this.lastCaptureAt < captureThrottleMs) return;
      const capture = await this.takeCapture(`before click ${clickNumber}`, click);
      if (!capture) return;
      read = { at: click.at, displayBounds, screenMap: readScreenMap(capture) };
      // Kept while the map is still being read, so a click that follows in the meantime awaits the
      // same promise.
      this.latestScreenMap = read;
    }

    const screenMap = await read.screenMap;
    if (screenMap) Object.assign(click, labelClick(globalToDisplay(point, displayBounds), screenMap.items));
  }

  private attachNewestCapture(click: ClickEvent): void {
    click.captureIndex = this.captures.length - 1;
    this.clicksWithCapture.push(click);
  }

  private reusableScreenMap(at: number, { x, y }: GlobalRect): ScreenMapRead | null {
    const read = this.latestScreenMap;
    return read && at - read.at <= screenMapReuseMs && read.displayBounds.x === x && read.displayBounds.y === y
      ? read
      : null;
  }

  /** Keeps every other screenshot, among them the first and the newest. A click falls back to the one before its own. */
  private thinCapturesIfNeeded(): void {
    if (this.captures.length <= maximumCaptures) return;
    // Runs at 41 screenshots and leaves 21, the old indexes 0, 2 and so on up to 40. A click at 7
    // moves to 3, where the old 6 now is; null and 0 stay as they are.
    this.captures = this.captures.filter((_, index) => index % 2 === 0);
    for (const click of this.clicksWithCapture) click.captureIndex &&= Math.floor(click.captureIndex / 2);
  }
}
