/*
 * Turns the loose arguments of a drawing program into the items of a paper sheet: nodes, arrows,
 * texts, lists, formulas, highlights, cross-outs and dividers. Each method reads its arguments
 * leniently, falling back to defaults, and hands the finished item to `sheet.add`. Items with an
 * extent of their own also pass an estimated size, worked out from character counts and not from
 * real font measures. Highlights and cross-outs name an existing item by id instead, so that item
 * must be made first.
 */
import {
  highlightStyles,
  nodeShapes,
  nodeSizes,
  type PaperArrow,
  type PaperArrowEnd,
  textAligns,
} from '@common/drawing/paperItem';
import type { Point } from '@common/geometry/point';
import type { Size } from '@common/geometry/rect';
import { isRecord, oneOf } from '@common/json';
import { clamp, isFiniteNumber, sum } from '@common/numbers';
import { maximumPaperLengths as lengths, textWidthRange, tokenCounts } from '../../paperLimits';
import { countWithin, idOf, numberOr, numberWithin, type Options, optionsOf, pointOf, textOf } from '../arguments';
import {
  characterWidthEm,
  colorOf,
  fontSizeOf,
  labelOf,
  lineHeightEm,
  listEntriesOf,
  listLineHeightEm,
  nodeSize,
  optionalText,
  usualMathSize,
  usualTextSize,
} from './paperOptions';
import type { PaperSheet } from './paperSheet';

/**
 * A list is measured as at least this many characters wide, which also gives an empty list a
 * finite width.
 */
const shortestListCharacters = 4;
const listMarkerWidth = 30;

export function centerOn({ area }: PaperSheet, x: unknown, y: unknown): Point {
  // Each coordinate falls back by itself, so giving x alone still centres the item vertically.
  return { x: numberOr(x, area.cx), y: numberOr(y, area.cy) };
}

/**
 * An icon without a shape stands bare, with shape 'none'. Once a shape is asked for, an unknown
 * name gives 'box', icon or not.
 */
export function node(sheet: PaperSheet, ...values: unknown[]) {
  const options = nodeArguments(values);
  const label = labelOf(options);
  const icon = optionalText(options.icon, lengths.icon);
  return sheet.add(
    {
      kind: 'node',
      ...centerOn(sheet, options.x, options.y),
      label,
      icon,
      shape: oneOf(options.shape, nodeShapes, icon && !options.shape ? 'none' : 'box'),
      color: colorOf(options),
      size: oneOf(options.size, nodeSizes, 'normal'),
    },
    nodeSize(label, options),
  );
}

/** The place may be two numbers, a pair or part of the options, and the label may be left out. */
function nodeArguments([first, ...others]: unknown[]): Options {
  if (isRecord(first)) return first;
  // Both `[10, 20], 'A', options` and `10, 20, 'A', options` come out as x 10, y 20 and label 'A'.
  const [x, y, label, options]: unknown[] = Array.isArray(first) ? [first[0], first[1], ...others] : [first, ...others];
  // Options in the label's position end the arguments. The leading x and y are spread last and win
  // over any inside them.
  if (isRecord(label)) return { ...label, x, y };
  return { ...optionsOf(options), x, y, label: label ?? optionsOf(options).label };
}

export function arrow(sheet: PaperSheet, fromArgument: unknown, toArgument: unknown, optionsArgument?: unknown) {
  const from = arrowEnd(sheet, fromArgument);
  const to = arrowEnd(sheet, toArgument);
  if (!from || !to) {
    sheet.queue.note('an arrow needs two ends (handles or [x, y] points)');
    return null;
  }
  const options = optionsOf(optionsArgument);
  // These points serve the size estimate alone: an end that gives no point counts as [0, 0] here,
  // while the arrow itself keeps `from` and `to`.
  const [fromX, fromY] = pointOf(fromArgument) ?? [0, 0];
  const [toX, toY] = pointOf(toArgument) ?? [0, 0];
  return sheet.add(
    {
      kind: 'arrow',
      from,
      to,
      label: optionalText(options.label, lengths.label),
      color: colorOf(options),
      dashed: Boolean(options.dashed),
      bend: numberWithin(options.bend, 0, -1, 1),
      double: Boolean(options.double),
      tokens: tokensOf(options.tokens),
    },
    { width: Math.abs(toX - fromX), height: Math.abs(toY - fromY) },
  );
}

function arrowEnd(sheet: PaperSheet, end: unknown): PaperArrowEnd | null {
  const { kind, paper } = optionsOf(end);
  // The kind is tested first, so a handle is kept as an id, tied to its item, and not reduced to a
  // bare point.
  if (kind !== 'paperItem') return pointOf(end);
  // The note doesn't stop the arrow: the id is returned all the same.
  if (paper !== sheet.id) sheet.queue.note('an arrow reached for something on another paper');
  return idOf(end);
}

function tokensOf(tokens: unknown): PaperArrow['tokens'] {
  if (!tokens) return undefined;
  // A bare number is short for a count, so `tokens: 3` means the same as `{ count: 3 }`. Zero has
  // already returned as no tokens.
  const { count, icon }: Options = isFiniteNumber(tokens) ? { count: tokens } : optionsOf(tokens);
  return {
    count: countWithin(count, tokenCounts.usual, tokenCounts.least, tokenCounts.most),
    icon: textOf(icon, lengths.tokenIcon) || 'dot',
  };
}

export function text(sheet: PaperSheet, x: unknown, y: unknown, words: unknown, optionsArgument?: unknown) {
  const options = optionsOf(optionsArgument);
  const text = textOf(words, lengths.text);
  const size = fontSizeOf(options, usualTextSize);
  const maxWidth = wrapWidthOf(options);
  const unwrappedWidth = text.length * size * characterWidthEm;
  // Without a wrap width the division by Infinity gives 0, which is raised to one line. An
  // estimated 500 in a `maxWidth` of 200 takes ceil(2.5) = 3 lines.
  const lineCount = Math.max(1, Math.ceil(unwrappedWidth / (maxWidth ?? Infinity)));
  return sheet.add(
    {
      kind: 'text',
      ...centerOn(sheet, x, y),
      text,
      size,
      color: colorOf(options),
      align: oneOf(options.align, textAligns, 'center'),
      bold: Boolean(options.bold),
      maxWidth,
    },
    { width: Math.min(unwrappedWidth, maxWidth ?? Infinity), height: size * lineHeightEm * lineCount },
  );
}

export function list(sheet: PaperSheet, x: unknown, y: unknown, entries: unknown, optionsArgument?: unknown) {
  const options = optionsOf(optionsArgument);
  const items = listEntriesOf(entries);
  return sheet.add(
    {
      kind: 'list',
      ...centerOn(sheet, x, y),
      items,
      numbered: Boolean(options.numbered),
      size: fontSizeOf(options, usualTextSize),
      color: colorOf(options),
      maxWidth: wrapWidthOf(options),
    },
    listSize(items, options),
  );
}

export function listSize(items: string[], options: Options): Size {
  const size = fontSizeOf(options, usualTextSize);
  // The marker takes its 30 out of the wrap width before the words are wrapped, and is added back
  // to the final width.
  const room = (wrapWidthOf(options) ?? Infinity) - listMarkerWidth;
  const widths = items.map((entry) => entry.length * size * characterWidthEm);
  // Every entry takes at least one line, even an empty one. With a width of 230 the room is 200,
  // so entries of 450 and 120 need 3 + 1 = 4 lines.
  const lineCount = sum(widths.map((width) => Math.max(1, Math.ceil(width / room))));
  const widest = Math.max(shortestListCharacters * size * characterWidthEm, ...widths);
  return { width: Math.min(room, widest) + listMarkerWidth, height: lineCount * size * listLineHeightEm };
}

function wrapWidthOf({ width }: Options): number | undefined {
  // Undefined means no wrapping, and callers put Infinity in its place when they measure.
  return isFiniteNumber(width) ? clamp(width, ...textWidthRange) : undefined;
}

export function math(sheet: PaperSheet, x: unknown, y: unknown, expression: unknown, optionsArgument?: unknown) {
  const options = optionsOf(optionsArgument);
  const expr = textOf(expression, lengths.math);
  const size = fontSizeOf(options, usualMathSize);
  // The width counts the characters of the expression as written, and the height is a single line,
  // since formulas have no wrap width.
  return sheet.add(
    { kind: 'math', ...centerOn(sheet, x, y), expr, size, color: colorOf(options) },
    { width: expr.length * size * characterWidthEm, height: size * lineHeightEm },
  );
}

export function highlight(sheet: PaperSheet, handle: unknown, optionsArgument?: unknown) {
  const target = idOf(handle);
  // A value without an id is passed over silently, with no note, and the caller gets null.
  if (target === null) return null;
  const options = optionsOf(optionsArgument);
  const style = oneOf(options.style, highlightStyles, 'circle');
  return sheet.add({ kind: 'highlight', target, color: colorOf(options), style });
}

export function crossOut(sheet: PaperSheet, handle: unknown) {
  const target = idOf(handle);
  return target === null ? null : sheet.add({ kind: 'crossOut', target });
}

export function divider(sheet: PaperSheet, optionsArgument?: unknown) {
  const { area } = sheet;
  const { x, y, left, right, top, bottom } = optionsOf(optionsArgument);
  // A finite x makes the divider vertical and takes precedence: y, left and right are then
  // ignored.
  if (isFiniteNumber(x)) {
    const ends = { x1: x, y1: numberOr(top, area.top), x2: x, y2: numberOr(bottom, area.bottom) };
    return sheet.add({ kind: 'divider', ...ends }, { width: 0, height: area.h });
  }
  const level = numberOr(y, area.cy);
  // A horizontal divider spans the drawing area unless `left` or `right` shortens it, and sits at
  // mid-height when no y is given.
  const ends = { x1: numberOr(left, area.left), y1: level, x2: numberOr(right, area.right), y2: level };
  return sheet.add({ kind: 'divider', ...ends }, { width: area.w, height: 0 });
}
