/*
 * Lays pieces out downward in columns, so that a program need not work out heights. `stack` makes
 * one column from the card's area and the options; `compare` splits the area into equal columns
 * with a title above each. Both rely on `makeStack`, whose closure holds the next free height: a
 * piece estimates its own height, reserves it, and is drawn at the centre that comes back. Calls
 * therefore stack in the order they are made.
 */
import { isRecord } from '@common/json';
import { maximumPaperLengths } from '../../paperLimits';
import { numberOr, type Options, optionsOf, textOf } from '../arguments';
import { firstOf, nodeOptions } from './arrangements';
import { divider, list, listSize, math, node, text } from './itemMethods';
import {
  characterWidthEm,
  fontSizeOf,
  labelOf,
  lineHeightEm,
  listEntriesOf,
  nodeSize,
  usualMathSize,
  usualTextSize,
} from './paperOptions';
import type { PaperSheet } from './paperSheet';

interface StackFrame {
  x: number;
  top: number;
  gap: number;
  width: number;
  /** The defaults of every piece. */
  shared: Options;
}

type PaperStack = ReturnType<typeof makeStack>;

const usualStack = { drop: 10, gap: 22, widthShare: 0.8 };
const maximumStackedTextLength = 140;
const leastLineCharacters = 8;
const maximumColumns = 4;
const columnColors = ['blue', 'orange', 'green', 'purple'];
/**
 * Vertical offsets count from the top of the area: titles are centred 14 below it, rules start 6
 * above it, and stacks begin 54 below it.
 */
const columns = { titleDrop: 14, dividerRise: 6, stackDrop: 54, gap: 20, gutter: 30 };

export function stack(sheet: PaperSheet, optionsArgument?: unknown): PaperStack {
  const { area } = sheet;
  const options = optionsOf(optionsArgument);
  return makeStack(sheet, {
    x: numberOr(options.x, area.cx),
    top: numberOr(options.top, area.top + usualStack.drop),
    gap: numberOr(options.gap, usualStack.gap),
    width: numberOr(options.width, area.w * usualStack.widthShare),
    shared: options,
  });
}

/** A titled stack for each of the things compared, with rules between them. */
export function compare(sheet: PaperSheet, titles: unknown, optionsArgument?: unknown) {
  const { area } = sheet;
  const options = optionsOf(optionsArgument);
  const entries = firstOf(titles, maximumColumns);
  const colors: unknown[] = Array.isArray(options.colors) ? options.colors : columnColors;
  // Three entries in an area 600 wide, starting at 50, give columns 200 wide centred on 150, 350
  // and 550.
  const w = area.w / entries.length;

  return entries.map((entry, index) => {
    const fields: Options = isRecord(entry) ? entry : { title: entry };
    const title = textOf(fields.title ?? fields.label, maximumPaperLengths.label);
    const color = fields.color ?? colors[index % colors.length];
    const x = area.left + w * (index + 0.5);
    text(sheet, x, area.top + columns.titleDrop, title, { bold: true, color });
    // Skipping the first column leaves rules between columns and none at the left edge.
    if (index > 0) divider(sheet, { x: area.left + w * index, top: area.top - columns.dividerRise });

    const width = w - columns.gutter;
    const gap = numberOr(options.gap, columns.gap);
    // Words wrap at the column's width, or they would run into the next column.
    const shared = { color: options.itemColor, width };
    const column = makeStack(sheet, { x, top: area.top + columns.stackDrop, gap, width, shared });
    // The stack must be the target here. Spreading it into a new object would read its `y` getter
    // once and fix the height at the start.
    return Object.assign(column, { title, color, w });
  });
}

/** A column that fills downward. Its methods need no `this`, so a program may pass them around. */
function makeStack(sheet: PaperSheet, { x, top, gap, width, shared }: StackFrame) {
  let y = top;
  // A piece's own options win over the shared ones.
  const withShared = (options: unknown): Options => ({ ...shared, ...optionsOf(options) });
  // Returns a centre because items are placed by their centres. With y = 116, a height of 50 and a
  // gap of 22, it returns 141 and the next piece starts at 188. The room is used up even if the
  // item is then refused.
  const reserve = (height: number) => {
    const center = y + height / 2;
    y += height + gap;
    return center;
  };

  const addNode = (entry: unknown, own?: unknown) => {
    const options = nodeOptions(entry, withShared(own));
    // The position follows the spread, so a node's own `x` or `y` can't pull it out of the column.
    return node(sheet, { ...options, x, y: reserve(nodeSize(labelOf(options), options).height) });
  };
  const addList = (entries: unknown[], own?: unknown) => {
    const options = withShared(own);
    // Measured on the cleaned entries, so blank ones reserve no room.
    return list(sheet, x, reserve(listSize(listEntriesOf(entries), options).height), entries, options);
  };
  const addText = (content: unknown, own?: unknown) => {
    const options = withShared(own);
    const words = textOf(content, maximumStackedTextLength);
    const size = fontSizeOf(options, usualTextSize);
    // A width of 480 at size 26 holds floor(480 / 13) = 36 characters a line, so 80 characters
    // need three lines, about 101 high. Empty words reserve no height but still use a gap.
    const lineCharacters = Math.max(leastLineCharacters, Math.floor(width / (size * characterWidthEm)));
    return text(sheet, x, reserve(Math.ceil(words.length / lineCharacters) * size * lineHeightEm), words, options);
  };

  return {
    x,
    // A getter, so a program reads the current height after each piece.
    get y() {
      return y;
    },
    add(content: unknown, own?: unknown) {
      // Arrays are tested first and become lists; a record with a label or icon becomes a node,
      // and the rest goes to text.
      if (Array.isArray(content)) return addList(content, own);
      return isRecord(content) && (content.label ?? content.icon) !== undefined
        ? addNode(content, own)
        : addText(content, own);
    },
    node: addNode,
    text: addText,
    math(expression: unknown, own?: unknown) {
      const options = withShared(own);
      return math(sheet, x, reserve(fontSizeOf(options, usualMathSize) * lineHeightEm), expression, options);
    },
    // Without a number this adds one more ordinary gap.
    gap(amount: unknown): void {
      y += numberOr(amount, gap);
    },
  };
}
