/*
 * Photographs all displays in one request and turns each picture into a capture with a label,
 * bounds and pixel size. Pictures are matched to displays by id, and on macOS a display left
 * without one gets a second try through screencapture. Each picture is then shrunk to suit its
 * shape, while JPEG encoding waits until the data is first read. A display that yields nothing is
 * skipped with a warning, and the call throws if none is left.
 */
import { containsPoint } from '@common/geometry/rect';
import type { GlobalRect } from '@common/geometry/spaces';
import { withPavuHiddenFromCapture } from '@main/shell/windows/stealth';
import type { DesktopImage, Display, ScreenPicture } from '@platform/api/displays';
import { desktop } from '@platform/desktop';
import { type ScreencaptureRun, screencaptureImage } from '../macos/screencapture';
import { fitLongEdge } from './fitImage';
import type { ScreenCapture } from './screenCapture';

const standardScreenshotLongEdge = 1280;
const ultrawideScreenshotLongEdge = 1568;
const ultrawideAspectRatio = 2;
const screenshotJPEGQuality = 80;
const fallbackRun: ScreencaptureRun = { folderPrefix: 'pavu-capture-', fileName: 'screen.png', timeoutMs: 8000 };

/** A screenshot of every display that gives one, the pointer's display first. */
export function captureAllScreensAsJPEG(): Promise<ScreenCapture[]> {
  // The windows stay hidden until the returned promise settles, which also covers the fallback
  // runs awaited inside.
  return withPavuHiddenFromCapture(captureAllScreensNow);
}

async function captureAllScreensNow(): Promise<ScreenCapture[]> {
  const { displays } = desktop();
  const all = displays.all();
  if (all.length === 0) throw new Error('No display available for capture');

  // Read once, so that the order and isCursorScreen agree even if the pointer moves during the
  // awaits below.
  const pointer = displays.cursorPoint();
  const holdsPointer = ({ bounds }: Display) => containsPoint(bounds, pointer);
  // Asks for the larger of the two limits, because fitLongEdge can shrink a picture but not
  // enlarge it.
  const pictures = await displays.capture({ width: ultrawideScreenshotLongEdge, height: ultrawideScreenshotLongEdge });
  // The sort is stable: the pointer's display moves to the front and the others keep their order.
  const ordered = all.toSorted((first, second) => Number(holdsPointer(second)) - Number(holdsPointer(first)));

  const captures: ScreenCapture[] = [];
  for (const [index, display] of ordered.entries()) {
    const image = await imageOf(display, pictures, all.length === 1);
    if (!image) {
      console.warn(`⚠️ Could not capture display ${display.id} (${display.bounds.width}x${display.bounds.height})`);
      continue;
    }
    // Numbers count the displays that failed as well. If the second of three gives no picture, the
    // captures are numbered 1 and 3 of 3.
    const place = { screenNumber: index + 1, screenCount: all.length, isCursorScreen: holdsPointer(display) };
    captures.push(screenCaptureOf(fitScreenshot(image), display.bounds, place));
  }
  if (captures.length === 0) throw new Error('Failed to capture any screen. Check Screen Recording permission.');
  return captures;
}

async function imageOf(display: Display, pictures: ScreenPicture[], isOnly: boolean): Promise<DesktopImage | null> {
  // With a single display there is nothing to confuse, so its picture is accepted even when the
  // ids differ.
  const picture = pictures.find(({ displayId }) => displayId === display.id) ?? (isOnly ? pictures[0] : undefined);
  if (picture?.image) return picture.image;
  return desktop().os === 'darwin' ? captureDisplayWithScreencapture(display.bounds) : null;
}

async function captureDisplayWithScreencapture(bounds: GlobalRect): Promise<DesktopImage | null> {
  // A failure becomes null here, so that one display cannot cost the caller the captures of the
  // others.
  try {
    return await screencaptureImage(bounds, fallbackRun);
  } catch (error) {
    console.warn('⚠️ screencapture fallback failed:', error);
    return null;
  }
}

function screenshotLongEdgeFor(width: number, height: number): number {
  // Longer side over shorter, so a tall portrait display counts too. A 1568x882 picture has a
  // ratio of 1.78 and shrinks to 1280x720; one of 1568x656 has 2.39 and keeps its size.
  const isUltrawide = Math.max(width, height) / Math.min(width, height) >= ultrawideAspectRatio;
  return isUltrawide ? ultrawideScreenshotLongEdge : standardScreenshotLongEdge;
}

function fitScreenshot(image: DesktopImage): DesktopImage {
  return fitLongEdge(image, screenshotLongEdgeFor(image.width, image.height), 'good');
}

interface ScreenPlace {
  screenNumber: number;
  screenCount: number;
  isCursorScreen: boolean;
}

function labelFor({ screenNumber, screenCount, isCursorScreen }: ScreenPlace): string {
  if (screenCount === 1) return "user's screen (cursor is here)";
  const standing = isCursorScreen ? 'cursor is on this screen (primary focus)' : 'secondary screen';
  return `screen ${screenNumber} of ${screenCount} — ${standing}`;
}

function screenCaptureOf(image: DesktopImage, bounds: GlobalRect, place: ScreenPlace): ScreenCapture {
  let encoded: Buffer | undefined;
  return {
    // Encoded on first read and then kept, so later reads return the same buffer. Spreading a
    // capture into a new object would run the encoder at once.
    get imageData() {
      encoded ??= image.toJPEG(screenshotJPEGQuality);
      return encoded;
    },
    label: labelFor(place),
    screenNumber: place.screenNumber,
    isCursorScreen: place.isCursorScreen,
    displayBounds: { ...bounds },
    screenshotWidthInPixels: image.width,
    screenshotHeightInPixels: image.height,
  };
}
