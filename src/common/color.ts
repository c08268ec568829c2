import { lerp } from './numbers';

/** Red, green and blue, each from 0 to 1. */
export type Rgb = [red: number, green: number, blue: number];

/** Reads "#RRGGBB". */
export function hexToRgb(hex: string): Rgb {
  const channelAt = (offset: number) => Number.parseInt(hex.slice(offset, offset + 2), 16) / 255;
  return [channelAt(1), channelAt(3), channelAt(5)];
}

export function mixColors(from: Rgb, to: Rgb, share: number): Rgb {
  return [lerp(from[0], to[0], share), lerp(from[1], to[1], share), lerp(from[2], to[2], share)];
}

export function cssColor(color: Rgb, alpha?: number): string {
  const channels = color.map((channel) => Math.round(channel * 255)).join(', ');
  return alpha === undefined ? `rgb(${channels})` : `rgba(${channels}, ${alpha})`;
}

/** "#RGB" or "#RRGGBB" at that opacity; any other colour comes back as it is. */
export function withAlpha(color: string, alpha: number): string {
  if (!/^#([\da-f]{3}){1,2}$/i.test(color)) return color;
  return cssColor(hexToRgb(color.length === '#RGB'.length ? color.replace(/\w/g, '$&$&') : color), alpha);
}
