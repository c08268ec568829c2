import type { Size } from '@common/geometry/rect';

/** Kept clear for the menu bar. */
export const topRoom = 34;
/** Kept clear at the bottom for the captions. */
export const captionRoom = 120;
export const cardMargin = 16;
/** A narrower card cannot be read from a distance. */
export const minimumCardWidth = 620;
const dropBelowMiddle = 10;

/** The top of a card that sits about the middle of the room between the menu bar and the captions. */
export function centeredCardTop(cardHeight: number, display: Size): number {
  const spare = display.height - topRoom - cardHeight - captionRoom;
  return Math.round(topRoom + Math.max(cardMargin, spare / 2 + dropBelowMiddle));
}
