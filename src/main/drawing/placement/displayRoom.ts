import type { PointPair } from '@common/drawing/screenMark';
import type { Size } from '@common/geometry/rect';

/** Kept clear for the menu bar. */
export const topRoom = 34;
/** Kept clear at the bottom for the captions. */
export const captionRoom = 120;
/** Kept clear under a card for its follow-up questions. */
export const followupsRoom = 54;
export const cardMargin = 16;
/** A narrower card cannot be read from a distance. */
export const minimumCardWidth = 620;
const dropBelowMiddle = 10;

/** The width at which a card of these proportions just stays on the display, with its questions under it. */
export function widestCard([across, down]: PointPair, display: Size): number {
  const tallest = display.height - topRoom - cardMargin - followupsRoom;
  return Math.min(display.width - 2 * cardMargin, (tallest * across) / down);
}

/** The top of a card that sits about the middle of the room between the menu bar and the captions. */
export function centeredCardTop(cardHeight: number, display: Size): number {
  const spare = display.height - topRoom - cardHeight - captionRoom;
  return Math.round(topRoom + Math.max(cardMargin, spare / 2 + dropBelowMiddle));
}
