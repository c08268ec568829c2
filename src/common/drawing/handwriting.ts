/*
 * Turns text into pen strokes and a bounding box, using a font whose glyphs are lists of points.
 * The text is first cut into script runs; each run's characters are looked up, parsed once and
 * cached, then scaled and placed from left to right. Measuring and layout share the same advances
 * and scales, so the width used for centring matches the distance that the pen travels.
 */
import type { Rect } from '../geometry/rect';
import { sum } from '../numbers';
import type { MarkAlignment, PointPair } from './screenMark';
import { type ScriptLevel, scriptRuns } from './scriptRuns';
import { extraGlyphs, glyphs } from './strokeFont';

/** In font units. */
interface Glyph {
  advance: number;
  strokes: PointPair[][];
}

/**
 * Font y grows downwards: the baseline is at 22 and the tops of the capitals at 1.
 */
const baseline = 22;
const capHeight = 21;
const ascent = baseline + 1;
const descent = 12;
const advanceScale = 1.68;
const spaceAdvance = 10;
const scriptScale = 0.62;
const superscriptRise = 0.5;
const subscriptDrop = 0.22;
const firstGlyphCode = '!'.charCodeAt(0);

/** `drop` is how far the run's baseline lies below the line's, as a share of the size. */
const levels: Record<ScriptLevel, { scale: number; drop: number }> = {
  base: { scale: 1, drop: 0 },
  super: { scale: scriptScale, drop: -superscriptRise },
  sub: { scale: scriptScale, drop: subscriptDrop },
};

/**
 * The space is entered by hand, with no strokes and an advance that `advanceScale` does not touch.
 */
const parsed = new Map<string, Glyph>([[' ', { advance: spaceAdvance, strokes: [] }]]);

function glyphFor(character: string): Glyph | undefined {
  const entry = glyphs[character.charCodeAt(0) - firstGlyphCode] ?? extraGlyphs.get(character);
  if (entry && !parsed.has(character)) {
    const [advance, path] = entry;
    // Each `M` opens a stroke, so the piece before the first one is dropped.
    parsed.set(character, { advance: advance * advanceScale, strokes: path.split('M').slice(1).map(parseStroke) });
  }
  return parsed.get(character);
}

function parseStroke(stroke: string): PointPair[] {
  return [...stroke.matchAll(/(-?\d+),(-?\d+)/g)].map(([, x, y]) => [Number(x), Number(y)]);
}

/** Characters that the font lacks are passed over. */
function glyphsOf(text: string): Glyph[] {
  return [...text].flatMap((character) => glyphFor(character) ?? []);
}

function runUnits(text: string): number {
  return sum(glyphsOf(text).map((glyph) => glyph.advance));
}

/** `size` is the height of the capitals. */
export function handwritingWidth(text: string, size: number): number {
  // For `hi` at size 42, 25.2 units * 42 / 21 gives 50.4.
  return (sum(scriptRuns(text).map((run) => runUnits(run.text) * levels[run.level].scale)) * size) / capHeight;
}

/** The pen strokes of a text, in writing order, with the middle of its capitals at `y`. */
export function layOutHandwriting(
  text: string,
  x: number,
  y: number,
  size: number,
  align: MarkAlignment = 'center',
): { strokes: PointPair[][]; box: Rect } {
  const width = handwritingWidth(text, size);
  const left = align === 'left' ? x : x - width / 2;
  const unit = size / capHeight;
  const baselineY = y + size / 2;
  const strokes: PointPair[][] = [];
  let top = baselineY - ascent * unit;
  let bottom = baselineY + descent * unit;
  let pen = left;

  for (const run of scriptRuns(text)) {
    const scale = unit * levels[run.level].scale;
    const runY = baselineY + levels[run.level].drop * size;
    // Reads `pen` when it is called, so a glyph has to be placed before the pen moves on. It
    // builds new pairs, which leaves the cached glyph unchanged.
    const place = ([glyphX, glyphY]: PointPair): PointPair => [
      pen + glyphX * scale,
      runY + (glyphY - baseline) * scale,
    ];
    // At size 42 a superscript's baseline rises by 21 and its ascent is 28.52, so it reaches 6.52
    // above the 46 of plain text.
    top = Math.min(top, runY - ascent * scale);
    bottom = Math.max(bottom, runY + descent * scale);
    for (const glyph of glyphsOf(run.text)) {
      strokes.push(...glyph.strokes.map((stroke) => stroke.map(place)));
      pen += glyph.advance * scale;
    }
  }
  // The width comes from the advances, not from the ink, so a stroke may reach past the sides.
  return { strokes, box: { x: left, y: top, width, height: bottom - top } };
}
