/*
 * Works out the room an item takes on the card and where its words, icon and markers go. The
 * exported function returns the kept result while the item, card width and text measure are the
 * same, and otherwise picks the routine for the item's kind. Nodes and lists are broken into lines
 * first, because their boxes depend on the widest line and the number of lines. Results are shared
 * between layouts, so code that moves or labels an item must put a new geometry in its place
 * instead of changing this one.
 */
import type { PaperItem, PaperList, PaperNode, PaperShape, PaperText } from '@common/drawing/paperItem';
import { pointFromPair } from '@common/geometry/point';
import { boundsOfPoints, inflateRect, type Rect, rectAround } from '@common/geometry/rect';
import { layOutLine, lineHeightEm, type WrittenBlock, widestLine, wrapText, writeLines } from '../text/handLines';
import type { TextMeasure } from '../text/textMeasure';
import { oncePerItem } from './oncePerItem';
import type { PaperGeometry } from './paperGeometry';
import { shapeOutline } from './shapeOutline';

const nodeFont = { small: 18, normal: 22, large: 28 };
const nodeWrap = { small: 170, normal: 210, large: 270 };
const iconSize = { small: 40, normal: 52, large: 68 };
const iconGap = 6;
const longestUnwrappedText = 34;
const textWrap = { least: 260, cardShare: 0.46 };
const listEm = { numberWidth: 1.5, bulletWidth: 1.1, lineHeight: 1.45, baseline: 0.95 };
/** A glow fades out, so only its bright middle counts as its place. */
const glowShare = 0.6;

const outlineAround: Record<PaperNode['shape'], (content: Rect) => Rect | null> = {
  box: (content) => inflateRect(content, 18, 12),
  pill: (content) => inflateRect(content, 24, 10),
  circle(content) {
    // The two margins differ so that the result is square: content of 100 by 40 gives a side of
    // 130, so it grows by 15 on the left and right and by 45 above and below.
    const side = Math.max(content.width, content.height) + 30;
    return inflateRect(content, (side - content.width) / 2, (side - content.height) / 2);
  },
  none: () => null,
};

/** Null for the items that have no place until the others have theirs. */
export const measureItem = oncePerItem(measureAnew);

function measureAnew(item: PaperItem, cardWidth: number, measure: TextMeasure): PaperGeometry | null {
  switch (item.kind) {
    case 'node':
      return measureNode(item, measure);
    case 'text':
      return written(writeLines(textLines(item, cardWidth, measure), item.size, item.x, item.y, item.align));
    case 'math':
      return written(writeLines([layOutLine(item.expr, item.size, measure)], item.size, item.x, item.y, 'center'));
    case 'list':
      return measureList(item, measure);
    case 'shape':
      return measureShape(item);
    default:
      // The layout leaves items with null out of its placements, so they are neither pushed down
      // nor moved aside.
      return null;
  }
}

function written(text: WrittenBlock): PaperGeometry {
  return { kind: 'text', box: text.box, text };
}

/**
 * Without a maxWidth, text of up to 34 characters stays on one line. Longer text wraps at 46% of
 * the card's width but never below 260: a card 500 wide gives 230, so 260 is used, while one 1000
 * wide gives 460.
 */
function textLines({ text, size, maxWidth }: PaperText, cardWidth: number, measure: TextMeasure) {
  if (maxWidth === undefined && text.length <= longestUnwrappedText) return [layOutLine(text, size, measure)];
  return wrapText(text, size, maxWidth ?? Math.max(textWrap.least, cardWidth * textWrap.cardShare), measure);
}

function measureNode(node: PaperNode, measure: TextMeasure): PaperGeometry {
  const fontSize = nodeFont[node.size];
  const lines = wrapText(node.label, fontSize, nodeWrap[node.size], measure);
  const labelHeight = lines.length * fontSize * lineHeightEm;
  const icon = node.icon ? iconSize[node.size] : 0;
  // The gap only stands between an icon and words; with either one missing it would push the
  // content off centre.
  const gap = icon && lines.length ? iconGap : 0;
  const content = rectAround(node, { width: Math.max(icon, widestLine(lines)), height: icon + gap + labelHeight });
  // Null for a node without an outline, whose box is then the bare content. Otherwise box and
  // shapeBox must stay equal, since shifting a node gives both the same moved rectangle.
  const shapeBox = outlineAround[node.shape](content);
  return {
    kind: 'node',
    box: shapeBox ?? content,
    shapeBox,
    iconBox: icon ? { x: node.x - icon / 2, y: content.y, width: icon, height: icon } : null,
    label: writeLines(lines, fontSize, node.x, content.y + icon + gap + labelHeight / 2, 'center'),
  };
}

function measureList(list: PaperList, measure: TextMeasure): PaperGeometry {
  const { size, numbered, maxWidth } = list;
  // The marker column is taken off the wrapping width and added back to the box, so a list with a
  // maxWidth counts its markers within it.
  const markerWidth = size * (numbered ? listEm.numberWidth : listEm.bulletWidth);
  const entries = list.items.map((entry) =>
    maxWidth === undefined
      ? [layOutLine(entry, size, measure)]
      : wrapText(entry, size, maxWidth - markerWidth, measure),
  );
  const lines = entries.flat();
  const markerOf = (index: number) => (numbered ? `${index + 1}.` : '•');
  const lineHeight = size * listEm.lineHeight;
  const box = rectAround(list, { width: markerWidth + widestLine(lines), height: lines.length * lineHeight });
  const firstBaseline = box.y + size * listEm.baseline;
  // Markers run parallel to the lines, with an empty string for a continued line: two entries of
  // which the first wraps once give '1.', '' and '2.'.
  return {
    kind: 'list',
    box,
    markers: entries.flatMap((entry, index) => entry.map((_, row) => (row === 0 ? markerOf(index) : ''))),
    text: { lines, fontSize: size, lineHeight, firstBaseline, anchorX: box.x + markerWidth, align: 'left', box },
  };
}

function measureShape(shape: PaperShape): PaperGeometry {
  const place = { center: { x: shape.x, y: shape.y }, points: shape.points?.map(pointFromPair) ?? [] };
  // A glow with an rx of 50 gets a box 60 wide, not 100. Other shapes take the bounds of their
  // drawn outline.
  const box =
    shape.shape === 'glow'
      ? rectAround(shape, { width: 2 * glowShare * shape.rx, height: 2 * glowShare * shape.ry })
      : boundsOfPoints(shapeOutline(shape, place));
  return { kind: 'shape', box, ...place, label: null };
}
