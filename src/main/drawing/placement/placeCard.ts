/*
 * Works out the rectangle of a new card from its size in card units. Without a wanted place the
 * card is centered, and joins a row when it would overlap something that is up; with one, it is
 * only kept within limits and may overlap.
 */
import type { PointPair } from '@common/drawing/screenMark';
import { rectsOverlap, type Size } from '@common/geometry/rect';
import type { DisplayRect } from '@common/geometry/spaces';
import type { DrawingBoard } from '../drawingBoard';
import { tileBeside } from './cardRow';
import { captionRoom, cardMargin, centeredCardTop, minimumCardWidth, topRoom, widestCard } from './displayRoom';

const widestShare = 0.74;
const maximumCenteredWidth = 1180;
const breathingRoom = 30;

/** In the middle of the display, or in a row with whatever is already there. */
export function centeredCardRect(board: DrawingBoard, size: PointPair, display: Size, notes: string[]): DisplayRect {
  const [across, down] = size;
  const tallest = display.height - topRoom - captionRoom - breathingRoom;
  // The tightest of three limits counts. On 1440 by 900 a card of 1000 by 600 gets min(1065.6,
  // 1180, 1193.3), rounded to 1066.
  const width = Math.round(Math.min(display.width * widestShare, maximumCenteredWidth, (tallest * across) / down));
  const height = Math.round((width * down) / across);
  const rect = { x: Math.round((display.width - width) / 2), y: centeredCardTop(height, display), width, height };
  return board.stageRects().some((stage) => rectsOverlap(stage, rect))
    ? tileBeside(board, rect, size, display, notes)
    : rect;
}

/** As near to the wanted corner and width as keeps the card readable and on the display. */
export function placedCardRect(
  wanted: Omit<DisplayRect, 'height'>,
  [across, down]: PointPair,
  display: Size,
): DisplayRect {
  // The display's limit is applied last and beats the minimum: a card of 300 by 1600 on a display
  // 900 high is 149.25 wide, not 620.
  const width = Math.min(Math.max(wanted.width, minimumCardWidth), widestCard([across, down], display));
  const height = (width * down) / across;
  return {
    x: Math.max(cardMargin, Math.min(wanted.x, display.width - width - cardMargin)),
    y: Math.max(topRoom, Math.min(wanted.y, display.height - height - captionRoom)),
    width,
    height,
  };
}
