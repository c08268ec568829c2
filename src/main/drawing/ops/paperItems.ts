/*
 * Turns a paperItem op into one thing on a card. readPaperItem finds the card and checks the
 * count, then picks a reader by the item's kind. That reader fills in defaults, keeps values
 * within their ranges and gives null when something essential is missing. What comes back still
 * has to fit the detail budget before it reaches the board.
 */
import {
  highlightStyles,
  labelSides,
  nodeShapes,
  nodeSizes,
  type PaperArrow,
  type PaperArrowEnd,
  type PaperItem,
  type PaperShape,
  paperShapeKinds,
  shapeFills,
  textAligns,
} from '@common/drawing/paperItem';
import { isRecord, listOf, oneOf } from '@common/json';
import {
  cardCoordinate,
  cardPoint,
  fontSizeRange,
  maximumPaperLengths as lengths,
  maximumListEntries,
  maximumShapePoints,
  textWidthRange,
  tokenCounts,
} from '../paperLimits';
import { paperColor } from './colors';
import { rememberIfAffordable } from './costs';
import { withAffordableHatching } from './hatching';
import { drawnAt, leaveOut, type OpReader, type OpReading } from './opReading';
import { type Fields, fieldsOf, num, optionalStr, str, vec2, vec2List } from './values';

/** Counted over all cards together. */
const maximumPaperItems = 260;
/**
 * Lists have an upper limit of their own but share the lower one with other text.
 */
const maximumListSize = 60;

/**
 * Carries the card along, so that references to other items can be held to that same card.
 */
interface CardReading extends OpReading {
  paperId: string;
}
type ItemReader = (item: Fields, reading: CardReading) => PaperItem | null;

/**
 * A Map finds only the kinds entered here, whereas a plain object would also answer to inherited
 * names such as "constructor". The satisfies clause makes a kind without a reader a type error.
 */
const itemReaders = new Map<unknown, ItemReader>(
  Object.entries({
    node: (item) => ({
      kind: 'node',
      ...placeAndColor(item),
      label: str(item.label, lengths.nodeLabel),
      icon: optionalStr(item.icon, lengths.icon),
      shape: oneOf(item.shape, nodeShapes, 'box'),
      size: oneOf(item.size, nodeSizes, 'normal'),
    }),
    text(item) {
      const text = optionalStr(item.text, lengths.text);
      if (!text) return null;
      return {
        kind: 'text',
        ...placeAndColor(item),
        text,
        size: num(item.size, 22, ...fontSizeRange),
        align: oneOf(item.align, textAligns, 'center'),
        bold: item.bold === true,
        maxWidth: num(item.maxWidth, undefined, ...textWidthRange),
      };
    },
    list(item) {
      // Entries without text are dropped before the cut, so they do not use up places in the list.
      const items = listOf(item.items)
        .flatMap((entry) => optionalStr(entry, lengths.listEntry) ?? [])
        .slice(0, maximumListEntries);
      if (items.length === 0) return null;
      const size = num(item.size, 22, fontSizeRange[0], maximumListSize);
      // Left undefined when not given; the cost estimate then assumes a usual narrow width to
      // count the rows.
      const maxWidth = num(item.maxWidth, undefined, ...textWidthRange);
      return { kind: 'list', ...placeAndColor(item), items, numbered: item.numbered === true, size, maxWidth };
    },
    math(item) {
      const expr = optionalStr(item.expr, lengths.math);
      return expr ? { kind: 'math', ...placeAndColor(item), expr, size: num(item.size, 28, ...fontSizeRange) } : null;
    },
    highlight(item, reading) {
      const target = itemOnCard(item.target, reading);
      const style = oneOf(item.style, highlightStyles, 'circle');
      return target ? { kind: 'highlight', target, color: paperColor(item.color), style } : null;
    },
    crossOut(item, reading) {
      const target = itemOnCard(item.target, reading);
      return target ? { kind: 'crossOut', target } : null;
    },
    divider: (item) => ({
      kind: 'divider',
      x1: coordinate(item.x1, 50),
      y1: coordinate(item.y1, 300),
      x2: coordinate(item.x2, 950),
      y2: coordinate(item.y2, 300),
    }),
    arrow: readArrow,
    shape(item, reading) {
      const shape = readShape(item);
      // Runs before the item is costed and may widen the gap between the hatch lines, but never
      // refuses the shape.
      return shape && withAffordableHatching(shape, reading);
    },
  } satisfies Record<PaperItem['kind'], ItemReader>),
);

export const readPaperItem: OpReader = (op, reading) => {
  const { id, board, idPrefix } = reading;
  const card = drawnAt(board, op.paper);
  if (card?.type !== 'paper') return leaveOut(reading, 'items for a card that is no longer up were left out');
  if (board.all('paperItem').length >= maximumPaperItems) {
    return leaveOut(reading, 'the paper is full; some items were left out');
  }
  const fields = fieldsOf(op.item);
  // An unknown kind finds no reader and is left out without a note.
  const item = itemReaders.get(fields.kind)?.(fields, { ...reading, paperId: card.id });
  // Items of one turn share a group, whichever card they are on.
  return item
    ? rememberIfAffordable({ type: 'paperItem', id, paperId: card.id, item, group: idPrefix }, reading)
    : null;
};

function coordinate(value: unknown, fallback: number): number {
  return cardCoordinate(num(value, fallback));
}

function placeAndColor(item: Fields) {
  return { x: coordinate(item.x, 500), y: coordinate(item.y, 300), color: paperColor(item.color) };
}

function itemOnCard(reference: unknown, { board, paperId }: CardReading): string | undefined {
  const drawn = drawnAt(board, reference);
  // An item on another card counts as not found, so highlights, cross-outs and arrows cannot reach
  // across cards.
  return drawn?.type === 'paperItem' && drawn.paperId === paperId ? drawn.id : undefined;
}

function arrowEnd(end: unknown, reading: CardReading): PaperArrowEnd | undefined {
  // A pair of numbers is a free point on the card; anything else is taken as a reference to an
  // item.
  const point = vec2(end);
  return point ? cardPoint(point) : itemOnCard(end, reading);
}

function readArrow(item: Fields, reading: CardReading): PaperArrow | null {
  const [from, to] = [item.from, item.to].map((end) => arrowEnd(end, reading));
  // One bad end is enough to drop the arrow. The point [0, 0] passes, since an array is truthy
  // whatever it holds.
  if (!from || !to) return leaveOut(reading, 'an arrow pointed at something not on the paper, so it was left out');
  return {
    kind: 'arrow',
    from,
    to,
    label: optionalStr(item.label, lengths.label),
    color: paperColor(item.color),
    dashed: item.dashed === true,
    bend: num(item.bend, 0, -1, 1),
    double: item.double === true,
    tokens: isRecord(item.tokens) ? readTokens(item.tokens) : undefined,
  };
}

function readTokens({ count, icon }: Fields): PaperArrow['tokens'] {
  return {
    count: Math.round(num(count, tokenCounts.usual, tokenCounts.least, tokenCounts.most)),
    icon: str(icon, lengths.tokenIcon) || 'dot',
  };
}

function readShape(item: Fields): PaperShape | null {
  const shape = oneOf(item.shape, paperShapeKinds, 'circle');
  const points = vec2List(item.points, maximumShapePoints);
  // These two are drawn from their points alone and need at least two. The other shapes get by
  // with rx and ry.
  if ((shape === 'curve' || shape === 'polygon') && points.length < 2) return null;
  // Half sizes, measured from the middle: the usual 30 makes a circle 60 across.
  const halfSize = (value: unknown) => num(value, 30, 0.5, 3000);
  return {
    kind: 'shape',
    shape,
    ...placeAndColor(item),
    rx: halfSize(item.rx),
    ry: halfSize(item.ry),
    rotation: num(item.rotation, 0, -720, 720),
    points: points.length > 0 ? points.map(cardPoint) : undefined,
    fill: oneOf(item.fill, shapeFills, 'none'),
    label: optionalStr(item.label, lengths.label),
    labelSide: oneOf(item.labelSide, labelSides, 'auto'),
    arrow: item.arrow === true,
  };
}
