/*
 * Turns text into measured lines and blocks that can be drawn without measuring again. Each line
 * is split at arrows and then at exponents, and every part gets an x counted from the line's own
 * start. wrapText tries out lines with layOutLine, writeLines stacks the finished ones, and
 * lineStart adds the anchor and alignment that the lines themselves do not hold. Constants ending
 * in Em are multiples of the font size.
 */
import type { PaperText } from '@common/drawing/paperItem';
import type { Point } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';
import type { TextMeasure } from './textMeasure';

export type Align = PaperText['align'];

type LinePart =
  { kind: 'text'; text: string; x: number; isSuperscript: boolean } | { kind: 'arrow'; x: number; width: number };

export interface LaidOutLine {
  width: number;
  parts: LinePart[];
}

export interface WrittenBlock {
  lines: LaidOutLine[];
  fontSize: number;
  lineHeight: number;
  firstBaseline: number;
  /** Each line starts at it, is centred on it or ends at it. */
  anchorX: number;
  align: Align;
  box: Rect;
}

export const superscriptScale = 0.64;
export const lineHeightEm = 1.22;
const ascentEm = 0.86;
const arrowGapEm = 0.32;
const arrowWidthEm = 1.25;
const superscriptGapsEm = { before: 0.04, after: 0.06 };
const shareLeftOfAnchor: Record<Align, number> = { left: 0, center: 0.5, right: 1 };

/**
 * The surrounding spaces belong to the match, so they add nothing to the arrow's fixed gaps. The
 * group does not capture, or split would return the arrows as segments too.
 */
const arrowPattern = /\s*(?:→|->|⟶|=>|⇒)\s*/;
/**
 * Paired by place with loweredCharacters, so a character added to one needs its partner at the
 * same place in the other.
 */
const superscriptCharacters = '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻ⁿˣ';
const loweredCharacters = '0123456789+−nx';
/**
 * The outer parentheses must be the only capturing group, since superscriptRuns tells raised runs
 * by their odd index.
 */
const superscriptRunPattern = new RegExp(`([${superscriptCharacters}]+|\\^\\{[^}]{1,12}\\}|\\^[\\dA-Za-z+−-]{1,6})`);

export function superscriptRuns(text: string): { text: string; isSuperscript: boolean }[] {
  // Splitting on a group leaves the matches at the odd places.
  return text
    .split(superscriptRunPattern)
    .map((run, index) =>
      index % 2 ? { text: raisedText(run), isSuperscript: true } : { text: run, isSuperscript: false },
    )
    .filter((run) => run.text);
}

function raisedText(notation: string): string {
  if (notation.startsWith('^{')) return notation.slice(2, -1);
  if (notation.startsWith('^')) return notation.slice(1);
  // Looks each character up by its place, so that ⁻¹ becomes −1.
  return notation.replace(/./g, (character) => loweredCharacters.charAt(superscriptCharacters.indexOf(character)));
}

export function layOutLine(text: string, fontSize: number, measure: TextMeasure): LaidOutLine {
  const parts: LinePart[] = [];
  let x = 0;
  // A text that begins with an arrow has an empty first segment, which adds no part and no width.
  for (const [index, segment] of text.split(arrowPattern).entries()) {
    if (index > 0) {
      parts.push({ kind: 'arrow', x: x + fontSize * arrowGapEm, width: fontSize * arrowWidthEm });
      // One gap goes before the arrow and one after it: at size 10 the arrow starts 3.2 further
      // on, and the text after it 18.9 further on.
      x += fontSize * (arrowWidthEm + 2 * arrowGapEm);
    }
    for (const { text, isSuperscript } of superscriptRuns(segment)) {
      if (isSuperscript) x += fontSize * superscriptGapsEm.before;
      parts.push({ kind: 'text', text, x, isSuperscript });
      x += isSuperscript
        ? measure(text, fontSize * superscriptScale) + fontSize * superscriptGapsEm.after
        : measure(text, fontSize);
    }
  }
  return { width: x, parts };
}

/** A word wider than `maxWidth` gets a line to itself and is never broken. */
export function wrapText(text: string, fontSize: number, maxWidth: number, measure: TextMeasure): LaidOutLine[] {
  const lines: LaidOutLine[] = [];
  let current = '';
  for (const word of text.match(/\S+/g) ?? []) {
    // The whole line is laid out again with the new word, since widths do not simply add up:
    // spaces next to an arrow vanish.
    const longer = current ? layOutLine(`${current} ${word}`, fontSize, measure) : null;
    if (longer && longer.width <= maxWidth) {
      current += ` ${word}`;
      // Replaces the last line, so that it is always the layout of what current holds.
      lines[lines.length - 1] = longer;
    } else {
      current = word;
      lines.push(layOutLine(word, fontSize, measure));
    }
  }
  return lines;
}

export function widestLine(lines: LaidOutLine[]): number {
  // The 0 keeps a block without lines from being -Infinity wide.
  return Math.max(0, ...lines.map((line) => line.width));
}

function leftEdge(anchorX: number, width: number, align: Align): number {
  return anchorX - width * shareLeftOfAnchor[align];
}

/**
 * The font size must be the one the lines were laid out with, as their positions are already
 * absolute. Two lines at size 20 centred on 100 fill a box from 75.6 to 124.4, with the first
 * baseline at 92.8.
 */
export function writeLines(
  lines: LaidOutLine[],
  fontSize: number,
  x: number,
  centerY: number,
  align: Align,
): WrittenBlock {
  const lineHeight = fontSize * lineHeightEm;
  const width = widestLine(lines);
  const height = lines.length * lineHeight;
  const box = { x: leftEdge(x, width, align), y: centerY - height / 2, width, height };
  return { lines, fontSize, lineHeight, firstBaseline: box.y + fontSize * ascentEm, anchorX: x, align, box };
}

/** Where the baseline of one of the block's lines begins. */
export function lineStart(block: WrittenBlock, index: number): Point {
  // An index without a line counts as 0 wide and so starts at the anchor itself.
  return {
    x: leftEdge(block.anchorX, block.lines[index]?.width ?? 0, block.align),
    y: block.firstBaseline + index * block.lineHeight,
  };
}
