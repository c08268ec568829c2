/*
 * Reads the operations that change or remove what is already drawn. Each reader updates the
 * board's own record and returns an item describing the change, so later operations and the
 * inventory see the new state. A reader returns null when it drops the operation. Recolouring a
 * whole scene also returns null, but puts one recolor per part into board.replacements.
 */
import type { DrawingItemOf } from '@common/drawing/drawingItem';
import type { DrawingBoard } from '../drawingBoard';
import { partsOf } from '../modelParts';
import { maximumColorLength, maximumPartLabelLength } from '../protocol';
import { paperColor, sceneColor } from './colors';
import { drawnAt, leaveOut, type OpReader, type OpReading } from './opReading';
import { str } from './values';

const lightNote = 'a glowing part keeps its colour here; erase it and add one in the new colour';

export const readLabel: OpReader = (op, { id, board }) => {
  const target = drawnAt(board, op.target);
  // Labels are for parts; another target, or none, is dropped without a note.
  if (target?.type !== 'part') return null;
  const text = str(op.text, maximumPartLabelLength);
  // Stored on the part too, since later lookups by label and the inventory read it from the board.
  target.part.label = text;
  return { type: 'label', id, target: target.id, text };
};

export const readRecolor: OpReader = (op, reading) => {
  const { id, board } = reading;
  const target = drawnAt(board, op.target);
  if (!target) return leaveOut(reading, 'recolor was aimed at something that is not drawn');
  // The target must be known first, as a name can mean different things: 'sky' stays a marker name
  // on paper, but is looked up as a colour for a model.
  const color = target.type === 'paperItem' ? paperColor(op.color) : sceneColor(op.color);
  if (!color) return leaveOut(reading, `recolor doesn't know the colour "${str(op.color, maximumColorLength)}"`);

  if (target.type === 'scene') return recolorModel(target.id, color, reading);
  if (target.type === 'part')
    return isLight(target, board) ? leaveOut(reading, lightNote) : recolorPart(id, target, color);
  if (target.type !== 'paperItem' || target.item.kind === 'crossOut' || target.item.kind === 'divider') {
    return leaveOut(reading, "recolor works on 3D parts and things on the paper; marks, cards and rules can't change");
  }
  target.item.color = color;
  return { type: 'recolor', id, target: target.id, color };
};

/** On a card or a light screen a glow is painted like any other part, but over a dark one it is made of light. */
function isLight({ part, sceneId }: DrawingItemOf<'part'>, board: DrawingBoard): boolean {
  const scene = board.get(sceneId);
  return part.material === 'glow' && scene?.type === 'scene' && !scene.paperId && scene.tone !== 'light';
}

function recolorPart(id: string, { id: target, part }: DrawingItemOf<'part'>, color: string): DrawingItemOf<'recolor'> {
  part.color = color;
  return { type: 'recolor', id, target, color };
}

/** "Make the car red" means its paint, not its tyres. */
function recolorModel(sceneId: string, color: string, reading: OpReading): null {
  const { board, notes } = reading;
  const parts = partsOf(board, sceneId);
  // partsOf sorts by rough volume and leaves out guides, so the first part is the body.
  const [biggest] = parts;
  if (!biggest) return leaveOut(reading, 'the model has no parts to recolour');
  if (isLight(biggest, board)) return leaveOut(reading, lightNote);
  const body = biggest.part;

  // The filter finishes before the first part is repainted. Comparing inside the loop would fail,
  // because body.color changes as soon as the body's turn comes: with two red parts, the second
  // would no longer match.
  for (const item of parts.filter(({ part }) => part.color === body.color)) {
    // One operation becomes several items here, so each takes a fresh id.
    board.replacements.push(recolorPart(board.newItemId(), item, color));
  }
  notes.push(`recoloured the model's main colour (its ${body.shape} and everything painted the same)`);
  return null;
}

export const readErase: OpReader = (op, { id, board }) => {
  const target = drawnAt(board, op.target);
  if (!target) return null;
  // Children leave the board with their parent, though the item names the parent alone.
  board.removeWithChildren(target.id);
  return { type: 'erase', id, target: target.id };
};

export const readClear: OpReader = (_op, { id, board, idPrefix }) => {
  board.keepOnly(idPrefix);
  return { type: 'clear', id, keepPrefix: idPrefix };
};
