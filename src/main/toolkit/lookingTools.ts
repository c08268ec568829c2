/*
 * Answers the brain's requests to point, look and zoom. Pointing and zooming start from the
 * screens already shown and convert screenshot pixels to global points, while looking takes fresh
 * captures first. Pointing may also ask the host for a better position, and therefore checks
 * afterwards that its turn is still running. Results go back as text, with a JPEG for looking and
 * zooming.
 */
import { errorMessage } from '@common/errors';
import { displayKeyFor } from '@common/geometry/displayKey';
import { type GlobalPoint, globalToDisplay } from '@common/geometry/spaces';
import { jpegImage } from '@main/brain/messages';
import type { ToolInput } from '@main/brain/tools/pavuTools';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import { labelForCapture } from '@main/brain/turn/openingMessage';
import { captureRegionAsJPEG } from '@main/screen/capture/regionCapture';
import type { ScreenCapture } from '@main/screen/capture/screenCapture';
import { UserStoppedPavuError } from '@main/screen/consent/turnConsent';
import { formatPoint } from './formatPoint';
import { mapPoint, pickCapture, type ShownScreens, type ToolPoint } from './shownScreens';
import type { ScreenToolHost } from './toolkitHost';

/**
 * In global points. It keeps a tiny region from giving an almost empty picture: 2 pixels at scale
 * two would be just 4 points.
 */
const minimumZoomSide = 8;

/** Pointing, looking and zooming: the screen tools that change nothing, and so need no consent. */
export class LookingTools {
  constructor(
    private readonly host: ScreenToolHost,
    private readonly screens: ShownScreens,
  ) {}

  async pointAt(input: ToolInput<'point_at'>): Promise<ToolResult> {
    const { label = null, target = label } = input;
    // Held from before the wait, since `currentTurn` may be a newer turn by the time refinement
    // ends.
    const turn = this.host.actionGate.currentTurn;
    this.host.recordToolUse(`pointed at ${label ?? 'something'}`);
    const point = this.screens.pointInput(input, 'point_at');
    // A map item already has a known position; only raw coordinates are refined.
    const destination = point.item ? point.global : await this.refine(point, target);
    // A no to an action does not cancel the turn, so pointing still works after one.
    if (turn.isCancelled) throw new UserStoppedPavuError();

    const { displayBounds } = point.capture;
    this.host.setHomeDisplay(displayBounds);
    this.host.emitOverlayEvent({
      type: 'flyTo',
      displayKey: displayKeyFor(displayBounds),
      ...globalToDisplay(destination, displayBounds),
      label,
    });
    // Given in screenshot pixels, the brain's own coordinates, even if the orb flew to a refined
    // spot.
    return { text: `Pavu is pointing at ${formatPoint(point.screenshot)}.` };
  }

  /** Only one screen goes up as a picture, since every further one costs tokens and time. */
  async lookAtScreen({ screen }: ToolInput<'look_at_screen'>): Promise<ToolResult> {
    const captures = await this.host.refreshScreenCaptures();
    // A number that matches no screen still yields a capture, so this is missing only when there
    // are no captures.
    const shown = pickCapture(captures, screen);
    if (!shown) return toolError('No display could be captured.');

    const { screenNumber } = shown;
    // Said openly in the text, so the brain does not take the picture for the screen it asked for.
    const isSubstitute = screen !== undefined && screen !== screenNumber;
    // The parts bring their own spaces and line breaks, so they are joined with nothing between
    // them.
    const text = [
      isSubstitute ? `there is no screen ${screen}; showing screen ${screenNumber}. ` : '',
      labelForCapture(shown),
      describeOtherScreens(captures.filter((capture) => capture !== shown)),
    ].join('');
    return { text, images: [jpegImage(shown.imageData)] };
  }

  async zoom({ x, y, width, height, screen }: ToolInput<'zoom'>): Promise<ToolResult> {
    const capture = this.screens.resolveCapture(screen);
    const from = { x, y };
    const to = { x: x + width, y: y + height };
    // Both corners are mapped, and the size is the difference between them, so a region reaching
    // past the screenshot's edge shrinks to the part on the display.
    const topLeft = mapPoint(capture, from);
    const bottomRight = mapPoint(capture, to);
    const picture = await captureRegionAsJPEG({
      ...topLeft,
      width: Math.max(minimumZoomSide, bottomRight.x - topLeft.x),
      height: Math.max(minimumZoomSide, bottomRight.y - topLeft.y),
    });
    return {
      text:
        `Zoomed in on screenshot pixels ${formatPoint(from)} to ${formatPoint(to)}, shown at full resolution ` +
        `(${picture.width}x${picture.height}). Coordinates for clicking or pointing still use the screenshot.`,
      images: [jpegImage(picture.imageData)],
    };
  }

  /**
   * Refinement is optional: without a refiner, without a result or after a failure the rough point
   * is used, so pointing goes on.
   */
  private async refine({ capture, screenshot, global }: ToolPoint, label: string | null): Promise<GlobalPoint> {
    try {
      const target = { capture, screenshotPoint: screenshot, roughGlobalPoint: global, label };
      // The `await` has to stay inside the `try`, or a rejected refinement would bypass the
      // `catch`.
      return (await this.host.refineTarget?.(target)) ?? global;
    } catch (error) {
      console.warn('⚠️ Could not refine the pointing target:', errorMessage(error));
      return global;
    }
  }
}

/**
 * Sizes come from the display bounds, not the image, so a display of 800x600 is listed that way
 * even if its screenshot is 400x300.
 */
function describeOtherScreens(others: ScreenCapture[]): string {
  if (others.length === 0) return '';
  const screens = others.map(
    ({ screenNumber, displayBounds: { width, height } }) => `screen ${screenNumber} (${width}x${height})`,
  );
  return `\nalso connected but not shown: ${screens.join(', ')}. pass screen to look at one of them.`;
}
