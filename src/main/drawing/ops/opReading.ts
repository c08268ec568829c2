import type { DrawingItem } from '@common/drawing/drawingItem';
import type { DrawingBoard, DrawnItem } from '../drawingBoard';
import type { DrawingScreen } from '../drawingScreen';
import { type Fields, maximumIdLength, str } from './values';

/** What a reader works with. It changes the board at once, so that the beat's next op finds what this one made. */
export interface OpReading {
  /** The id for the op's item. */
  id: string;
  board: DrawingBoard;
  screen: DrawingScreen;
  /** The start of every id of this turn. */
  idPrefix: string;
  /** For the brain: what was left out, and why. */
  notes: string[];
  /** What the turn has made so far, whether or not it is still drawn. */
  tally: { cards: number; scenes: number; costs: Partial<Record<DrawnItem['type'] | 'hatching', number>> };
}

/** Gives the op's item, or null when the op is left out. */
export type OpReader = (op: Fields, reading: OpReading) => DrawingItem | null;

/** The drawn thing that a field of an op names. */
export function drawnAt(board: DrawingBoard, reference: unknown): DrawnItem | undefined {
  return board.get(str(reference, maximumIdLength));
}

/** `return leaveOut(reading, 'why')` ends a reader with a note. */
export function leaveOut({ notes }: OpReading, note: string): null {
  notes.push(note);
  return null;
}
