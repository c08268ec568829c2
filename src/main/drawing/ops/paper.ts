import { isFiniteNumber } from '@common/numbers';
import { scaleOf } from '../drawingScreen';
import { cardSizeOf, maximumPaperLengths as lengths } from '../paperLimits';
import { centeredCardRect, placedCardRect } from '../placement/placeCard';
import type { OpReader } from './opReading';
import { fieldsOf, num, optionalStr, str } from './values';

/** In screenshot pixels. */
const askedWidths = { usual: 600, least: 120, most: 10_000 };

export const readPaper: OpReader = (op, { id, board, screen }) => {
  const size = cardSizeOf(op.size);
  const at = fieldsOf(op.at);
  const scale = scaleOf(screen);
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
      : centeredCardRect(board, size, screen.displayBounds),
    size,
    title: str(op.title, lengths.title),
    subtitle: optionalStr(op.subtitle, lengths.subtitle),
    header: optionalStr(op.header, lengths.header),
  });
};
