/*
 * Renders a screen map as a tagged text block for a language model. One line explains the ids and
 * coordinates, an optional line offers free space, and each item follows on a line of its own.
 * Positions come from the items' screenshot rectangles and are rounded only when they are written.
 */
import type { Point } from '@common/geometry/point';
import { rectCenter } from '@common/geometry/rect';
import type { ScreenshotRect } from '@common/geometry/spaces';
import { collapseWhitespace, cutTo } from '@common/text';
import type { ScreenMap, ScreenMapItem } from './screenMap';

const maximumShownLength = 80;

const instructions =
  'a role such as button or field marks a control of the front window; ' +
  `icon buttons carry their name even with no text on them. refer to an item by its id ('#12' inside a draw program, ` +
  'ref "#12" in point_at and click) and pavu lands exactly on it. positions are screenshot pixels, centre first.';

/** The block that the brain gets beside the screenshot; empty when there is nothing to tell. */
export function formatScreenMap({ capture, items }: ScreenMap, emptySpace: ScreenshotRect | null): string {
  // Empty space alone is enough for a block, even with no items.
  if (items.length === 0 && !emptySpace) return '';
  return [
    '<screen_map>',
    `the text and controls on screen ${capture.screenNumber}, with ids. ${instructions}`,
    ...(emptySpace ? [emptySpaceLine(emptySpace)] : []),
    items.map(itemLine).join('\n'),
    '</screen_map>',
  ].join('\n');
}

function emptySpaceLine(space: ScreenshotRect): string {
  // The space is written as two corners instead of a size: 160 by 80 at 16,48 becomes "from 16,48
  // to 176,128".
  const farCorner = { x: space.x + space.width, y: space.y + space.height };
  return `empty space for your own drawings: from ${pixelOf(space)} to ${pixelOf(farCorner)} (screen.free in a draw program).`;
}

function itemLine({ id, role, text, screenshot }: ScreenMapItem): string {
  // A text area is named by what it holds, line breaks included.
  const shown = cutTo(collapseWhitespace(text), maximumShownLength);
  const size = `${Math.round(screenshot.width)}×${Math.round(screenshot.height)}`;
  // Plain text has no role and shows just its id and text, as in #1 "Save"; a control reads #2
  // button "Save".
  return `#${id} ${role ? `${role} ` : ''}"${shown}" at ${pixelOf(rectCenter(screenshot))} (${size})`;
}

function pixelOf({ x, y }: Point): string {
  return `${Math.round(x)},${Math.round(y)}`;
}
