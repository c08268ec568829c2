/*
 * Turns a paper op into a card on the board. A numeric x decides between the two ways of placing:
 * with it the card goes by the place and width asked for, without it the card is centred and a y
 * or w has no effect.
 */
import { isFiniteNumber } from '@common/numbers';
import { scaleOf } from '../drawingScreen';
import { cardSizeOf, maximumPaperLengths as lengths } from '../paperLimits';
import { centeredCardRect, placedCardRect } from '../placement/placeCard';
import { leaveOut, type OpReader } from './opReading';
import { fieldsOf, num, optionalStr, str } from './values';

/** Cards with a place of their own never give way, so a loop could pile up thousands for the overlay to lay out. */
const maximumCards = 24;
/** In screenshot pixels. */
const askedWidths = { usual: 600, least: 120, most: 10_000 };

export const readPaper: OpReader = (op, reading) => {
  const { id, board, screen, notes, tally } = reading;
  // The board knows the cards of earlier turns, the tally those this turn has made, even if they
  // are gone again. Taking the larger stops a loop that draws and erases.
  if (Math.max(board.all('paper').length, tally.cards) >= maximumCards) {
    return leaveOut(reading, 'too many cards on screen; some were left out');
  }
  tally.cards++;

  const size = cardSizeOf(op.size);
  const at = fieldsOf(op.at);
  const scale = scaleOf(screen);
  // Limits apply before scaling: the usual width of 600 is 1200 points at a scale of 2.
  const wanted = {
    x: num(at.x, 0) * scale.x,
    y: num(at.y, 0) * scale.y,
    width: num(at.w, askedWidths.usual, askedWidths.least, askedWidths.most) * scale.x,
  };
  return board.remember({
    type: 'paper',
    id,
    rect: isFiniteNumber(at.x)
      ? placedCardRect(wanted, size, screen.displayBounds)
      : centeredCardRect(board, size, screen.displayBounds, notes),
    size,
    title: str(op.title, lengths.title),
    subtitle: optionalStr(op.subtitle, lengths.subtitle),
    header: optionalStr(op.header, lengths.header),
  });
};
