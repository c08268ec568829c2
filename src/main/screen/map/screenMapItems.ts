/*
 * Merges recognized text and accessibility controls into one numbered list. Text comes first, and
 * its items stay in place when a control adds its role to one of them; other controls are
 * appended, so ids match positions in the list. Every item carries its rectangle both in display
 * points, used for matching, and in screenshot pixels.
 */
import { intersectRects, type Rect } from '@common/geometry/rect';
import { displayRectToScreenshot, globalRectToDisplay, screenshotRectToDisplay } from '@common/geometry/spaces';
import { type ScreenCapture, screenshotFrameOf } from '../capture/screenCapture';
import type { ControlRecord, RecognizedText } from '../probes/probeRecords';
import type { ScreenMapItem } from './screenMap';

const maximumItems = 160;
/** Controls also take the room that the text has left. */
const maximumControls = 60;
const minimumConfidence = 0.3;

/** The text in reading order, then the controls. A control whose name is written on it becomes one item with that text. */
export function screenMapItemsOf(
  capture: ScreenCapture,
  text: RecognizedText,
  controls: ControlRecord[],
): ScreenMapItem[] {
  const { displayBounds } = capture;
  const items = textItemsOf(capture, text);
  for (const { role, name, frame } of controls) {
    if (!overlaps(frame, displayBounds)) continue;
    const local = globalRectToDisplay(frame, displayBounds);
    // Just items without a role qualify, so a caption is claimed once and controls do not merge
    // with each other.
    const caption = items.find(
      (item) => !item.role && item.text.toLowerCase() === name.toLowerCase() && overlaps(item.local, local),
    );
    if (caption) {
      caption.role = role;
    } else if (items.length < maximumItems + maximumControls) {
      const screenshot = displayRectToScreenshot(local, screenshotFrameOf(capture));
      items.push({ id: items.length + 1, text: name, role, screenshot, local });
    } else {
      // With the list full, the first control that has no caption ends the loop, and those after
      // it are not looked at.
      break;
    }
  }
  return items;
}

function textItemsOf(capture: ScreenCapture, { width, height, lines }: RecognizedText): ScreenMapItem[] {
  // The recognized image may differ in size from the screenshot, so boxes go from image pixels to
  // display points and then to screenshot pixels.
  const imageFrame = { displayBounds: capture.displayBounds, screenshotWidth: width, screenshotHeight: height };
  // Filtering makes a new array, so sorting does not reorder the caller's lines. Sorting before
  // the cut means that the lowest lines are the ones lost.
  return lines
    .filter(({ text, confidence, w, h }) => confidence >= minimumConfidence && text.trim() && w > 0 && h > 0)
    .sort((first, second) => first.y - second.y || first.x - second.x)
    .slice(0, maximumItems)
    .map(({ text, x, y, w, h }, index) => {
      const local = screenshotRectToDisplay({ x, y, width: w, height: h }, imageFrame);
      const screenshot = displayRectToScreenshot(local, screenshotFrameOf(capture));
      return { id: index + 1, text: text.trim(), screenshot, local };
    });
}

function overlaps(first: Rect, second: Rect): boolean {
  // Rectangles that merely share an edge do not overlap.
  return intersectRects(first, second) !== null;
}
