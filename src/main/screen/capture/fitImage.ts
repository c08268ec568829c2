/*
 * Scales a picture by one factor for both sides, so its proportions hold up to rounding.
 */
import type { DesktopImage } from '@platform/api/displays';

/** Scaled down until its longer side fits; never enlarged. */
export function fitLongEdge(image: DesktopImage, longEdge: number, quality: 'good' | 'best'): DesktopImage {
  const factor = longEdge / Math.max(image.width, image.height);
  if (factor >= 1) return image;
  // The floor of 1 keeps a very thin picture from being rounded down to a side of zero.
  const scaled = (side: number) => Math.max(1, Math.round(side * factor));
  return image.resize({ width: scaled(image.width), height: scaled(image.height) }, quality);
}
