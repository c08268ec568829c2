/*
 * Follows a lasso from the first stroke to the turn that uses it. Starting and finishing drive the
 * tracker and tell the overlay what to draw; a finished lasso is kept as pending, together with a
 * crop of the screen that is still being captured. The turn then takes it once, converts its
 * bounds to screenshot pixels and gets a text for the model plus the crop. At most one lasso is
 * pending, and a new start or a cancel drops it.
 */
import { secondMs } from '@common/durations';
import { displayKeyFor } from '@common/geometry/displayKey';
import { distanceToRect, rectCenter, roundRect } from '@common/geometry/rect';
import {
  displayRectToScreenshot,
  type GlobalPoint,
  type GlobalRect,
  globalRectToDisplay,
  globalToDisplay,
  type ScreenshotRect,
} from '@common/geometry/spaces';
import type { TurnInput } from '@main/brain/turn/turnInput';
import { type ScreenCapture, screenshotFrameOf } from '@main/screen/capture/screenCapture';
import { captureLassoCrop, type LassoCrop } from '@main/screen/gestures/lassoCrop';
import type { LassoPath } from '@main/screen/gestures/lassoTracker';
import type { ScreenMap } from '@main/screen/map/screenMap';
import { within } from '@main/shell/timing';
import type { CompanionParts } from '../companionParts';

const lassoMaximumAgeMs = 30 * secondMs;
/**
 * The longest a turn is held up for the crop; after that it goes on without the image.
 */
const lassoCropWaitMs = 1500;

interface PendingLasso {
  lasso: LassoPath;
  /**
   * Started when the lasso closes and awaited only by the turn, so finishing a lasso does not wait
   * for it.
   */
  crop: Promise<LassoCrop | null>;
  drawnAt: number;
}

/** Carries what the user circled during a press over to the turn that answers it. */
export class Lasso {
  private pendingLasso: PendingLasso | null = null;

  constructor(
    private readonly parts: CompanionParts<'lassoTracker' | 'overlayWindowManager' | 'openConversation' | 'drawings'>,
  ) {}

  get isPending(): boolean {
    return this.pendingLasso !== null;
  }

  forget(): void {
    this.pendingLasso = null;
  }

  startLasso(): void {
    // A lasso left over from an earlier press must not reach the turn of this one.
    this.forget();
    this.parts.lassoTracker.start();
    this.parts.openConversation.syncPortalGestureDetector();
  }

  showTrail(trail: GlobalPoint[], displayBounds: GlobalRect): void {
    // The trail arrives in global points, while each overlay window draws in the points of its own
    // display.
    const points = trail.map((point) => globalToDisplay(point, displayBounds));
    this.parts.overlayWindowManager.sendEvent({ type: 'lassoTrail', displayKey: displayKeyFor(displayBounds), points });
  }

  finishLasso(): void {
    const { lassoTracker, overlayWindowManager, openConversation, drawings } = this.parts;
    if (!lassoTracker.isTracking) return;
    const lasso = lassoTracker.stop();
    openConversation.syncPortalGestureDetector();
    // The tracker gives nothing when the stroke made no lasso. The trail is already on screen, so
    // the overlay has to be told.
    if (!lasso) {
      overlayWindowManager.sendEvent({ type: 'lassoCancelled' });
      return;
    }
    drawings.emitOverlayEvent({ type: 'lassoClosed', displayKey: displayKeyFor(lasso.displayBounds) });
    // The crop is taken now, while the screen still shows what was circled.
    this.pendingLasso = { lasso, crop: captureLassoCrop(lasso.bounds), drawnAt: Date.now() };
    const { x, y, width, height } = roundRect(lasso.bounds);
    console.log(`➰ Lasso: ${width}×${height} at ${x},${y}`);
  }

  cancelLasso(): void {
    const { lassoTracker, overlayWindowManager, openConversation } = this.parts;
    // Comes before the tracking check, so that a lasso already finished is dropped as well.
    this.forget();
    if (!lassoTracker.isTracking) return;
    lassoTracker.stop();
    openConversation.syncPortalGestureDetector();
    overlayWindowManager.sendEvent({ type: 'lassoCancelled' });
  }

  /** Uses the lasso up, also when it is of no use to this turn. */
  async lassoForTurn(capture: ScreenCapture | undefined, screenMap: ScreenMap | null): Promise<TurnInput['lasso']> {
    const pending = this.pendingLasso;
    // Cleared before the first await, so a second turn that starts meanwhile cannot take the same
    // lasso.
    this.forget();
    if (!pending || !capture || Date.now() - pending.drawnAt > lassoMaximumAgeMs) return null;
    const { bounds, displayBounds } = pending.lasso;
    // Bounds from one display mean nothing in a screenshot of another.
    if (displayKeyFor(displayBounds) !== displayKeyFor(capture.displayBounds)) return null;

    // First relative to the display, then in screenshot pixels: on a display that starts at x
    // 1440, a global x of 1540 becomes 100 before it is scaled.
    const box = displayRectToScreenshot(globalRectToDisplay(bounds, displayBounds), screenshotFrameOf(capture));
    const image = await within(lassoCropWaitMs, pending.crop, null);
    return { text: describeLasso(roundRect(box), screenMap, image), image };
  }
}

function describeLasso(box: ScreenshotRect, screenMap: ScreenMap | null, crop: LassoCrop | null): string {
  // An item counts by its centre. With a box from x 100 to 300, an item from 280 to 340 has its
  // centre at 310 and is left out, although it overlaps.
  const inside = screenMap?.items.filter(({ screenshot }) => distanceToRect(rectCenter(screenshot), box) === 0) ?? [];
  const sentences = [
    `the user circled this part of screen 1 while asking: ${box.x},${box.y} ${box.width}×${box.height} in screenshot pixels.`,
    'the question is about what is inside it.',
    inside.length > 0 && `screen map items inside it: ${inside.map(({ id }) => `#${id}`).join(', ')}.`,
    crop && `the image right after this is that part at full size (${crop.width}×${crop.height}).`,
    'when you show something, draw and point inside it.',
  ];
  // The filter removes the sentences about items and image when there are none.
  return `<lasso>\n${sentences.filter(Boolean).join(' ')}\n</lasso>`;
}
