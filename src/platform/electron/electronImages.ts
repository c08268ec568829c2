/*
 * Wraps Electron's images as `DesktopImage` and turns them back. Images that may have failed to
 * load enter through `fromNativeImage`, because Electron reports such a failure as an empty image
 * and not as an error.
 */
import { type NativeImage, nativeImage } from 'electron';
import type { DesktopImage, Images } from '../api/displays';
import { wholeRect, wholeSize } from './wholeNumbers';

/**
 * The size is read once, which holds because resizing and cropping give a new wrapper.
 */
function wrap(image: NativeImage): DesktopImage {
  return {
    ...image.getSize(),
    resize: (size, quality) => wrap(image.resize({ ...wholeSize(size), quality })),
    crop: (rect) => wrap(image.crop(wholeRect(rect))),
    toJPEG: (quality) => image.toJPEG(quality),
    toPNG: () => image.toPNG(),
    toBitmap: () => image.toBitmap(),
  };
}

export const fromNativeImage = (image: NativeImage) => (image.isEmpty() ? null : wrap(image));

/**
 * Goes through PNG, which loses nothing but costs an encoding and a decoding.
 */
export const toNativeImage = (image: DesktopImage) => nativeImage.createFromBuffer(image.toPNG());

export const electronImages: Images = {
  fromBuffer: (bytes) => fromNativeImage(nativeImage.createFromBuffer(Buffer.from(bytes))),
  fromFile: (path) => fromNativeImage(nativeImage.createFromPath(path)),
};
