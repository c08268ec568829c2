/*
 * Polls the pointer on a timer and pushes its position, in the points of the display, to the
 * overlay that covers it. An unchanged position is skipped, and an overlay that the pointer has
 * left is told once. The overlays are fetched anew for a changed position, so fresh windows need
 * no restart.
 */
import { pushToPage } from '@bridge/mainSide';
import { containsPoint } from '@common/geometry/rect';
import { type DisplayPoint, type GlobalPoint, globalToDisplay } from '@common/geometry/spaces';
import { Timer } from '@main/shell/timing';
import { desktop } from '@platform/desktop';
import type { OverlayWindow } from './overlayWindow';

const cursorSamplingIntervalMs = 33;
const offDisplay: DisplayPoint = { x: Number.NEGATIVE_INFINITY, y: Number.NEGATIVE_INFINITY };

/** Tells the page under the pointer where it is: the moves forwarded to a click-through window can fail to arrive. */
export class CursorSampler {
  private readonly cursorSamplingTimer = new Timer();
  private lastCursorPoint: GlobalPoint | null = null;
  private lastOverlay: OverlayWindow | undefined;

  constructor(private readonly overlays: () => OverlayWindow[]) {}

  startCursorSampling(): void {
    this.cursorSamplingTimer.repeat(cursorSamplingIntervalMs, () => this.sampleCursor());
  }

  stopCursorSampling(): void {
    this.cursorSamplingTimer.stop();
    // Otherwise the first sample of the next showing could be pushed to a window that is gone by
    // then.
    this.lastOverlay = undefined;
    this.resend();
  }

  /** The next sample is sent even if the pointer has not moved. */
  resend(): void {
    this.lastCursorPoint = null;
  }

  private sampleCursor(): void {
    const point = desktop().displays.cursorPoint();
    if (point.x === this.lastCursorPoint?.x && point.y === this.lastCursorPoint.y) return;
    this.lastCursorPoint = point;

    const overlay = this.overlays().find(({ initInfo }) => containsPoint(initInfo.displayBounds, point));
    // Global (1440, 0) on a display whose origin is (1440, -100) is sent as (0, 100).
    if (overlay) sendCursor(overlay, globalToDisplay(point, overlay.initInfo.displayBounds));
    if (this.lastOverlay && this.lastOverlay !== overlay) sendCursor(this.lastOverlay, offDisplay);
    this.lastOverlay = overlay;
  }
}

function sendCursor({ window }: OverlayWindow, point: DisplayPoint): void {
  pushToPage(window.webContents, 'onCursorPosition', point);
}
