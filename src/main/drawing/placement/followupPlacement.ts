import type { Size } from '@common/geometry/rect';
import type { DisplayRect } from '@common/geometry/spaces';

const height = 40;
const gapUnderCard = 14;
const widthPerQuestion = 220;
const sideRoom = 24;
const distanceFromBottom = 150;

export function followupsUnder(card: DisplayRect): DisplayRect {
  return { x: card.x, y: card.y + card.height + gapUnderCard, width: card.width, height };
}

export function followupsOnDisplay(questionCount: number, display: Size): DisplayRect {
  const width = Math.min(display.width - 2 * sideRoom, questionCount * widthPerQuestion + sideRoom);
  return { x: Math.round((display.width - width) / 2), y: display.height - distanceFromBottom, width, height };
}
