import { hexToRgb } from '@common/color';
import type { Rect } from '@common/geometry/rect';
import type { RunningPavu } from '@dev/harness/runningPavu';
import type { Locator } from '@playwright/test';
import jpeg from 'jpeg-js';

const tolerance = 28;

export async function boxOf(target: Locator): Promise<Rect> {
  const box = await target.boundingBox();
  if (!box) throw new Error(`${target} is not on the screen.`);
  return box;
}

/** How many pixels of a part of the primary display show the user about this colour. */
export async function countPixels(pavu: RunningPavu, area: Rect, color: string): Promise<number> {
  const png = Buffer.from(await pavu.process.control('picture', 0, area)).toString('base64');
  const wanted = hexToRgb(color).map((channel) => channel * 255);
  return pavu.display().evaluate(
    async ({ png, wanted, tolerance }) => {
      const picture = await createImageBitmap(new Blob([Uint8Array.from(atob(png), (byte) => byte.charCodeAt(0))]));
      const surface = new OffscreenCanvas(picture.width, picture.height).getContext('2d');
      surface?.drawImage(picture, 0, 0);
      const data = surface?.getImageData(0, 0, picture.width, picture.height).data ?? [];

      let count = 0;
      for (let at = 0; at < data.length; at += 4) {
        if (wanted.every((value, channel) => Math.abs((data[at + channel] ?? 0) - value) <= tolerance)) count++;
      }
      return count;
    },
    { png, wanted, tolerance },
  );
}

/** Between two JPEGs of one size. Chromium does not always dither a gradient alike, so equal screens can differ in bytes. */
export function countChangedPixels(before: Buffer, after: Buffer): number {
  const [first, second] = [jpeg.decode(before).data, jpeg.decode(after).data];
  let count = 0;
  for (let at = 0; at < first.length; at += 4) {
    if ([at, at + 1, at + 2].some((index) => Math.abs(first.readUInt8(index) - second.readUInt8(index)) > tolerance))
      count++;
  }
  return count;
}
