import type { Size } from '@common/geometry/rect';
import type { DesktopImage, Images } from '@platform/api/displays';
import { BitmapImage, bitmapImages } from '@platform/node/bitmapImage';

// Every turn encodes its screenshot and decodes it again, which without native code would be most of a test's time.
const encodings = new Map<string, Buffer>();
const originals = new WeakMap<Uint8Array, DesktopImage>();

class PlainImage extends BitmapImage {
  constructor(
    { width, height }: Size,
    private readonly shade: number,
  ) {
    super(width, height, Buffer.alloc(width * height * 4, Buffer.from([shade, shade, shade, 255])));
  }

  override toJPEG(quality: number): Buffer {
    const key = [this.width, this.height, this.shade, quality].join();
    const jpeg = encodings.get(key) ?? super.toJPEG(quality);
    encodings.set(key, jpeg);
    originals.set(jpeg, this);
    return jpeg;
  }
}

/** A picture of one shade, from 0 (black) to 255 (white). */
export function plainImage(size: Size, shade = 255): DesktopImage {
  return new PlainImage(size, shade);
}

export function fakeImages(): Images {
  return { ...bitmapImages, fromBuffer: (bytes) => originals.get(bytes) ?? bitmapImages.fromBuffer(bytes) };
}
