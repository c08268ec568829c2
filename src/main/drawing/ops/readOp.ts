/*
 * Sends each op to the reader for its name, with the turn's shared state and an id for the item it
 * may make. An op without a reader, such as `say`, gives null and changes nothing.
 */
import type { DrawingItem } from '@common/drawing/drawingItem';
import type { DrawingOp } from '../protocol';
import { readClear, readErase, readLabel, readRecolor } from './changes';
import { readFollowups } from './followups';
import { readMark } from './marks';
import { readAnimate, readMove } from './motions';
import type { OpReader, OpReading } from './opReading';
import { readPaper } from './paper';
import { readPaperItem } from './paperItems';
import { readPart, readScene } from './scenes';
import { type Fields, maximumIdLength } from './values';

type TurnReading = Omit<OpReading, 'id'>;

const readers = new Map<unknown, OpReader>(
  Object.entries({
    mark: readMark,
    paper: readPaper,
    paperItem: readPaperItem,
    scene: readScene,
    part: readPart,
    move: readMove,
    animate: readAnimate,
    label: readLabel,
    followups: readFollowups,
    recolor: readRecolor,
    erase: readErase,
    clear: readClear,
  } satisfies Record<Exclude<DrawingOp['op'], 'say'>, OpReader>),
);

/**
 * Only these ops may bring their own id; the others get a new one from the board whatever they ask
 * for.
 */
const opsWithOwnId = new Set<unknown>(['mark', 'paper', 'paperItem', 'scene', 'part', 'followups']);

export function readOp(op: Fields, turn: TurnReading): DrawingItem | null {
  const read = readers.get(op.op);
  if (!read) return null;
  // An id that fails the check is swapped for a new one, and the op is still read.
  const id = opsWithOwnId.has(op.op) && isFreshId(op.id, turn) ? op.id : turn.board.newItemId();
  return read(op, { ...turn, id });
}

/** A forged id could take the place of something drawn, or outlive a clear and make a part its own ancestor. */
function isFreshId(id: unknown, { board, idPrefix }: TurnReading): id is string {
  // The length limit is the one drawnAt reads references with, so an accepted id can also be
  // looked up later.
  return typeof id === 'string' && id.length <= maximumIdLength && id.startsWith(idPrefix) && !board.get(id);
}
