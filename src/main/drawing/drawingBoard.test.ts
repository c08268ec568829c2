/*
 * Checks the drawing board through what it tells the brain, what ops do to it and how its cards
 * share the display. Most tests begin with the same furnished board, whose `read` runs an op as
 * part of the drawing "d1." and collects its notes. Changes to things already up are read from
 * `board.replacements`.
 */
import type { ScenePart } from '@common/drawing/scenePart';
import { drawingScreen } from '@dev/testing/underTest/drawingStudio';
import { describe, expect, it } from 'vitest';
import { DrawingBoard } from './drawingBoard';
import { keptForSandbox } from './inheritedNames';
import { inventory } from './inventory';
import { readOp } from './ops/readOp';
import type { Fields } from './ops/values';
import { tileBeside } from './placement/cardRow';

/**
 * As large as the card's own 1000 by 600 units, so the card starts at a scale of 1.
 */
const cardRect = { x: 200, y: 100, width: 1000, height: 600 };

/** A card with a node, an arrow and a model of three parts on it. */
function furnishedBoard() {
  const board = new DrawingBoard();
  const notes: string[] = [];
  const onCard = { type: 'paperItem', paperId: 'd1.p1', group: 'd1.' } as const;
  // `part` is spread last, so a caller can override the defaults. The height of 1.254 shows the
  // rounding to 1.25 in the inventory.
  const addPart = (id: string, part: Pick<ScenePart, 'size' | 'color'> & Partial<ScenePart>) =>
    board.remember({
      type: 'part',
      id,
      sceneId: 'scene',
      part: { shape: 'box', position: [0, 1.254, 0], rotation: [0, 0, 0], material: 'matte', ...part },
    });

  board.remember({ type: 'paper', id: 'd1.p1', rect: cardRect, size: [1000, 600], title: 'Web' });
  board.remember({
    ...onCard,
    id: 'node',
    item: { kind: 'node', x: 10.4, y: 20, label: 'Cache', shape: 'box', size: 'normal' },
  });
  board.remember({
    ...onCard,
    id: 'arrow',
    item: { kind: 'arrow', from: 'node', to: [1, 2], dashed: false, bend: 0, double: false },
  });
  board.remember({ type: 'scene', id: 'scene', paperId: 'd1.p1', rect: { x: 300, y: 200, width: 800, height: 400 } });
  // Door and body share the blue that makes it the main colour. The knob hangs from the door, and
  // the motion below from the knob, which gives erasing a chain to follow.
  addPart('door', { size: [1, 1, 0.1], color: 'blue', label: 'Front Door' });
  addPart('body', { size: [2, 1, 1], color: 'blue' });
  addPart('knob', { size: [0.1, 0.1, 0.1], color: 'black', parent: 'door' });
  board.remember({ type: 'animate', id: 'motion', target: 'knob', motion: {} });

  const read = (op: Fields) =>
    readOp(op, { board, screen: drawingScreen(), idPrefix: 'd1.', notes, tally: { cards: 0, scenes: 0, costs: {} } });
  return { board, notes, read };
}

describe('the board', () => {
  it('tells the brain what is up and what the user did to it', () => {
    const { board } = furnishedBoard();
    board.userMoved('d1.p1', 5, 0, false);
    board.userMoved('scene', 5, 0, true);
    // A later move without a turn must not wipe out the turn before it: the text still says that
    // the user turned it.
    board.userMoved('scene', 5, 0, false);
    expect(inventory(board)).toBe(
      'a paper card "Web" (the user dragged it to a new spot) (1000×600 units): node "Cache" at 10,20; arrow "Cache" → 1,2; ' +
        'a 3d scene on the paper (the user moved it and turned it to look at it from another side; keep building on it where it is)' +
        ` with 3 parts (labelled "Front Door"); biggest parts: get('body') blue box [2,1,1] at [0,1.25,0]; ` +
        `get('door') blue box [1,1,0.1] at [0,1.25,0]; get('knob') black box [0.1,0.1,0.1] at [0,1.25,0]`,
    );
    const kept = keptForSandbox(board);
    // Labels are kept both as written and in lower case.
    expect(Object.keys(kept)).toEqual([
      'paper',
      'scene',
      'body',
      'door',
      'knob',
      'Cache',
      'cache',
      'Front Door',
      'front door',
    ]);
    // The position stays exact here, though the inventory rounds 10.4 to 10.
    expect(kept.cache).toEqual({ id: 'node', kind: 'paperItem', paper: 'd1.p1', type: 'node', x: 10.4, y: 20 });
  });

  it('erases a thing with all that hangs from it, and the names kept for them', () => {
    const { board, read } = furnishedBoard();
    // A name that points at the knob, which goes along with the door.
    board.kept.set('handle', { id: 'knob' });
    read({ op: 'followups', id: 'd1.f1', questions: ['why?'] });
    read({ op: 'erase', target: 'door' });
    expect(board.all('part', 'animate')).toMatchObject([{ id: 'body' }]);
    expect(board.kept.size).toBe(0);
    read({ op: 'erase', target: 'd1.p1' });
    expect(board.isEmpty).toBe(true);
  });

  it("recolours a model's main colour only, and a paper item that had no colour", () => {
    const { board, notes, read } = furnishedBoard();
    // Null, because the work is done by replacing the parts: body and door change, the black knob
    // doesn't.
    expect(read({ op: 'recolor', target: 'scene', color: 'Red' })).toBeNull();
    expect(board.replacements).toMatchObject([
      { target: 'body', color: '#e5484d' },
      { target: 'door', color: '#e5484d' },
    ]);
    expect(notes).toEqual(["recoloured the model's main colour (its box and everything painted the same)"]);
    expect(read({ op: 'recolor', target: 'node', color: 'Red' })).toMatchObject({ target: 'node', color: 'red' });
  });

  // In turn: taken by the card, begun with another drawing's prefix, 41 characters long, and not a
  // string.
  it.each(['d1.p1', 'd2.f1', 'd1.'.padEnd(41, 'x'), 7])(
    'gives an op with the unusable id %s an id of its own',
    (id) => {
      expect(furnishedBoard().read({ op: 'followups', id, questions: ['why?'] })?.id).toBe('x1');
    },
  );
});

describe('a row of cards', () => {
  // In the card's proportions: 1180 / 1000 = 708 / 600 = 1.18.
  const wanted = { x: 210, y: 100, width: 1180, height: 708 };
  const tile = (board: DrawingBoard, width: number) =>
    tileBeside(board, wanted, [1000, 600], { width, height: 1000 }, []);

  it.each([
    [0, 0],
    [30, -40],
  ])('takes in a card dragged by %i, %i with what stands on it, counting the drag once', (dx, dy) => {
    const { board, read } = furnishedBoard();
    board.userMoved('d1.p1', 10, 10, false);
    // Takes the place of the first drag instead of adding to it: the rects below differ by dx and
    // dy alone.
    board.userMoved('d1.p1', dx, dy, false);
    // Placed as if the card had not been dragged: 14 below its lower edge, 100 + 600 + 14 = 714.
    expect(read({ op: 'followups', id: 'd1.f1', questions: ['why?'] })).toMatchObject({ rect: { x: 200, y: 714 } });

    // Margins of 16 and a gap of 18 leave (1600 - 50) / 2 = 775 for each card, and the new one
    // starts at 16 + 775 + 18 = 809.
    expect(tile(board, 1600)).toEqual({ x: 809, y: 235, width: 775, height: 465 });
    expect(board.stageRects()).toEqual([{ x: 16, y: 235, width: 775, height: 465 }]);
    // Stored rects leave the drag out, as it is added on top. Dragged by 30, -40, the card is
    // stored at -14, 275 and stands at 16, 235. The scene keeps its place on the card at the new
    // scale: 16 + 100 × 0.775 = 93.5, rounded to 94.
    expect(board.replacements).toMatchObject([
      { id: 'd1.p1', rect: { x: 16 - dx, y: 235 - dy } },
      { id: 'scene', rect: { x: 94 - dx, y: 313 - dy, width: 620, height: 310 } },
      { id: 'd1.f1', rect: { x: 16 - dx, y: 714 - dy, width: 775 } },
    ]);
  });

  it('drops plain cards before one that carries a model', () => {
    const { board } = furnishedBoard();
    for (const id of ['second', 'third'])
      board.remember({ type: 'paper', id, rect: cardRect, size: [1000, 600], title: '' });
    tile(board, 1600);
    // The two plain cards go although the one with the model is older; that one is only moved and
    // resized.
    expect(board.replacements).toMatchObject([
      { target: 'second' },
      { target: 'third' },
      { id: 'd1.p1' },
      { id: 'scene' },
    ]);
  });

  // At 1289, two cards would get 619.5 each, so the new one stands alone in the middle: (1289 -
  // 1180) / 2 = 54.5, rounded to 55. At 651 the wanted rect comes back unchanged.
  it.each([
    [1289, { x: 55, width: 1180 }],
    [651, wanted],
  ])('replaces the older card on a display %i wide', (width, rect) => {
    const { board } = furnishedBoard();
    expect(tile(board, width)).toMatchObject(rect);
    expect(board.isEmpty).toBe(true);
  });

  it('keeps to the wider side of a free stage', () => {
    const board = new DrawingBoard();
    board.remember({ type: 'scene', id: 'free', rect: { x: 100, y: 0, width: 500, height: 400 } });
    // The scene leaves 100 on its left and 1000 on its right. The card starts at 600 + 18 = 618
    // and ends 16 before the edge, which makes it 966 wide.
    expect(tile(board, 1600)).toMatchObject({ x: 618, width: 966 });
  });
});
