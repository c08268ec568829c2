import { writeFile } from 'node:fs/promises';
import { type Rect, roundRect, type Size } from '@common/geometry/rect';
import { displayRectToScreenshot, type GlobalRect, globalRectToDisplay } from '@common/geometry/spaces';
import { clamp } from '@common/numbers';
import { withPavuHiddenFromCapture } from '@main/shell/windows/stealth';
import type { DesktopImage } from '@platform/api/displays';
import { desktop } from '@platform/desktop';
import { type ScreencaptureRun, screencaptureImage, screencaptureToFile } from '../macos/screencapture';
import { fitLongEdge } from './fitImage';
import type { ScreenCapture } from './screenCapture';

const zoomLongEdge = 1280;
const zoomJPEGQuality = 90;
const zoomRun: ScreencaptureRun = { folderPrefix: 'pavu-zoom-', fileName: 'region.png', timeoutMs: 8000 };
const displayFileTimeoutMs = 2500;

interface RegionJPEG extends Size {
  imageData: Buffer;
}

/** A region at native resolution. `run` says how macOS takes it; other systems crop it from a picture of the display. */
export function captureRegion(region: GlobalRect, run: ScreencaptureRun): Promise<DesktopImage | null> {
  return desktop().os === 'darwin' ? screencaptureImage(region, run) : captureRegionAtNativeResolution(region);
}

/** An unchanged region gives the same bytes, which is how a click that did nothing is told. */
export async function captureRegionAsJPEG(region: GlobalRect): Promise<RegionJPEG> {
  const image = await captureRegion(region, zoomRun);
  if (!image) throw new Error('The zoomed capture came back empty. Check Screen Recording permission.');
  const fitted = fitLongEdge(image, zoomLongEdge, 'best');
  return { imageData: fitted.toJPEG(zoomJPEGQuality), width: fitted.width, height: fitted.height };
}

/** Writes the capture's display as it is now, as a PNG at native resolution. */
export async function captureDisplayToFile({ displayBounds }: ScreenCapture, path: string): Promise<void> {
  if (desktop().os === 'darwin') return screencaptureToFile(displayBounds, path, displayFileTimeoutMs);
  const image = await captureRegionAtNativeResolution(displayBounds);
  if (!image) throw new Error('could not capture the display');
  await writeFile(path, image.toPNG());
}

function captureRegionAtNativeResolution(region: GlobalRect): Promise<DesktopImage | null> {
  return withPavuHiddenFromCapture(() => captureRegionFromDisplayImage(region));
}

async function captureRegionFromDisplayImage(region: GlobalRect): Promise<DesktopImage | null> {
  const { displays } = desktop();
  const whole = roundRect(region);
  const display = displays.matching({ ...whole, width: Math.max(1, whole.width), height: Math.max(1, whole.height) });
  const scale = display.scaleFactor || 1;
  const pictures = await displays.capture({
    width: Math.round(display.bounds.width * scale),
    height: Math.round(display.bounds.height * scale),
  });
  const picture = pictures.length === 1 ? pictures[0] : pictures.find(({ displayId }) => displayId === display.id);
  const image = picture?.image;
  if (!image) return null;

  const frame = { displayBounds: display.bounds, screenshotWidth: image.width, screenshotHeight: image.height };
  const crop = clampCrop(roundRect(displayRectToScreenshot(globalRectToDisplay(region, display.bounds), frame)), image);
  return crop.width === image.width && crop.height === image.height ? image : image.crop(crop);
}

/** Held inside the picture, and at least one pixel even for a region that lies outside it. */
function clampCrop(crop: Rect, picture: Size): Rect {
  const x = clamp(crop.x, 0, picture.width - 1);
  const y = clamp(crop.y, 0, picture.height - 1);
  return { x, y, width: clamp(crop.width, 1, picture.width - x), height: clamp(crop.height, 1, picture.height - y) };
}
