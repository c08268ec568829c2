/*
 * Finds the strip for follow-up questions, either right under a card or, without one, low on the
 * display and clear of marks where possible.
 */
import { rectsOverlap, type Size } from '@common/geometry/rect';
import type { DisplayRect } from '@common/geometry/spaces';
import { followupsRoom, topRoom } from './displayRoom';

const height = 40;
/**
 * 54 - 40 = 14, so that the gap and the strip together fill exactly the room kept under a card.
 */
const gapUnderCard = followupsRoom - height;
const widthPerQuestion = 220;
const sideRoom = 24;
const distanceFromBottom = 150;
const clearance = 10;

export function followupsUnder(card: DisplayRect): DisplayRect {
  return { x: card.x, y: card.y + card.height + gapUnderCard, width: card.width, height };
}

/** Low on the display; where that would hide a mark, at the lowest place above it that hides nothing. */
export function followupsOnDisplay(
  questionCount: number,
  display: Size,
  marks: DisplayRect[],
  stages: DisplayRect[],
): DisplayRect {
  // Three questions on a display 1440 wide take 3 * 220 + 24 = 684.
  const width = Math.min(display.width - 2 * sideRoom, questionCount * widthPerQuestion + sideRoom);
  const usual = { x: Math.round((display.width - width) / 2), y: display.height - distanceFromBottom, width, height };
  if (!marks.some((mark) => rectsOverlap(usual, mark))) return usual;

  // A stage alone does not move the strip from its usual place, but a strip that moves must avoid
  // stages too.
  const obstacles = [...marks, ...stages];
  const [lowest] = obstacles
    .map((obstacle) => ({ ...usual, y: Math.floor(obstacle.y - clearance - height) }))
    .filter((place) => place.y >= topRoom && place.y < usual.y)
    .filter((place) => !obstacles.some((obstacle) => rectsOverlap(place, obstacle)))
    .sort((first, second) => second.y - first.y);
  return lowest ?? usual;
}
