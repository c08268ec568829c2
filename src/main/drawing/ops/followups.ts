/*
 * Turns an op's questions into a followups item on the board. The earlier sets are replaced only
 * once the new list is known to hold something, so an op without usable questions leaves them as
 * they are.
 */
import { markBounds } from '@common/drawing/markBounds';
import { listOf } from '@common/json';
import { followupsOnDisplay, followupsUnder } from '../placement/followupPlacement';
import { questionsAmong } from '../protocol';
import type { OpReader } from './opReading';
import { str } from './values';

/** One set of questions at a time: under this turn's latest card, or else low on the display. */
export const readFollowups: OpReader = (op, { id, board, screen, idPrefix }) => {
  const questions = questionsAmong(listOf(op.questions), str);
  if (questions.length === 0) return null;
  for (const earlier of board.all('followups')) board.replace(earlier.id);

  // Only cards of this turn qualify, and an older card is passed over even when it is still up.
  const card = board.all('paper').findLast((paper) => paper.id.startsWith(idPrefix));
  const marks = board.all('mark').map(({ mark }) => markBounds(mark));
  const place = card
    ? { rect: followupsUnder(card.rect), paperId: card.id }
    : { rect: followupsOnDisplay(questions.length, screen.displayBounds, marks, board.stageRects()) };
  return board.remember({ type: 'followups', id, questions, ...place });
};
