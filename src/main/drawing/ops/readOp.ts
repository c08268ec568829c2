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

const opsWithOwnId = new Set<unknown>(['mark', 'paper', 'paperItem', 'scene', 'part', 'followups']);

export function readOp(op: Fields, turn: Omit<OpReading, 'id'>): DrawingItem | null {
  const read = readers.get(op.op);
  if (!read) return null;
  const { id } = op;
  const isUsable = opsWithOwnId.has(op.op) && typeof id === 'string' && id.length <= maximumIdLength;
  // A forged id must not take the place of something that is drawn.
  return read(op, { ...turn, id: isUsable && !turn.board.get(id) ? id : turn.board.newItemId() });
}
