/*
 * Decodes PNG and JPEG bytes into raw pixels, from which pictures can be scaled, cut and encoded
 * again. Pixels lie row by row from the top, four bytes each, and all offsets are worked out from
 * that. Nothing here writes to a picture's pixels once it is built, so a resize to the same size
 * can hand back the picture itself.
 */
import { readFileSync } from 'node:fs';
import type { Rect, Size } from '@common/geometry/rect';
import jpeg from 'jpeg-js';
import { PNG } from 'pngjs';
import type { DesktopImage, Images } from '../api/displays';

const bytesPerPixel = 4;
const jpegFirstByte = 0xff;

/** A picture held as red, green, blue and alpha bytes, for where Electron's own images cannot be had. */
export class BitmapImage implements DesktopImage {
  constructor(
    readonly width: number,
    readonly height: number,
    private readonly pixels: Buffer,
  ) {}

  /** Each new pixel is the mean of the old ones that it covers. */
  resize({ width, height }: Size): BitmapImage {
    if (width === this.width && height === this.height) return this;
    const resized = Buffer.alloc(width * height * bytesPerPixel);
    // The columns are split alike for every row, so their shares are worked out once.
    const columns = coverage(this.width, width);
    let target = 0;
    for (const rows of coverage(this.height, height)) {
      for (const covered of columns) {
        for (let channel = 0; channel < bytesPerPixel; channel++) {
          resized[target++] = this.weightedMean(rows, covered, channel);
        }
      }
    }
    return new BitmapImage(width, height, resized);
  }

  crop({ x, y, width, height }: Rect): BitmapImage {
    const rows = Array.from({ length: height }, (_, row) => {
      // The rectangle must lie inside the picture: a row that ran past the right edge would go on
      // into the next one.
      const start = ((y + row) * this.width + x) * bytesPerPixel;
      return this.pixels.subarray(start, start + width * bytesPerPixel);
    });
    return new BitmapImage(width, height, Buffer.concat(rows));
  }

  toJPEG(quality: number): Buffer {
    return jpeg.encode({ width: this.width, height: this.height, data: this.pixels }, quality).data;
  }

  toPNG(): Buffer {
    const png = new PNG({ width: this.width, height: this.height });
    png.data = this.pixels;
    return PNG.sync.write(png, { filterType: 1 });
  }

  toBitmap(): Buffer {
    const bitmap = Buffer.from(this.pixels);
    for (let offset = 0; offset < bitmap.length; offset += bytesPerPixel) {
      // Both values are read from the original, because the copy's red is already overwritten when
      // the next line needs it.
      bitmap[offset] = this.pixels[offset + 2] ?? 0;
      bitmap[offset + 2] = this.pixels[offset] ?? 0;
    }
    return bitmap;
  }

  private weightedMean(rows: Share[], columns: Share[], channel: number): number {
    let total = 0;
    for (const row of rows) {
      for (const column of columns) {
        const offset = (row.index * this.width + column.index) * bytesPerPixel + channel;
        total += (this.pixels[offset] ?? 0) * row.weight * column.weight;
      }
    }
    return Math.round(total);
  }
}

interface Share {
  index: number;
  weight: number;
}

/** For each new row or column, the old ones under it and the share that each has. */
function coverage(oldLength: number, newLength: number): Share[][] {
  const span = oldLength / newLength;
  return Array.from({ length: newLength }, (_, position) => {
    const start = position * span;
    // Rounding could carry the last end a little past the old length and add an index that does
    // not exist.
    const end = Math.min(oldLength, start + span);
    const shares: Share[] = [];
    for (let index = Math.floor(start); index < end; index++) {
      // From 3 to 2 the span is 1.5: the first new one takes 1 / 1.5 of index 0 and 0.5 / 1.5 of
      // index 1. The shares add up to 1, so a mean stays within a byte.
      shares.push({ index, weight: (Math.min(end, index + 1) - Math.max(start, index)) / span });
    }
    return shares;
  });
}

function decode(read: () => Uint8Array): BitmapImage | null {
  try {
    // The bytes are fetched inside the `try`, so that a file that cannot be read gives null too.
    const bytes = Buffer.from(read());
    const { width, height, data } = bytes[0] === jpegFirstByte ? jpeg.decode(bytes) : PNG.sync.read(bytes);
    return new BitmapImage(width, height, data);
  } catch {
    // Null is how `Images` says that there is no picture.
    return null;
  }
}

export const bitmapImages: Images = {
  fromBuffer: (bytes) => decode(() => bytes),
  fromFile: (path) => decode(() => readFileSync(path)),
};
