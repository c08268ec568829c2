/*
 * Renders laid-out handwriting as SVG. A block splits its time evenly among its lines, and each
 * line is revealed as one group, so its parts need no timing of their own. Within a line, text
 * parts become text elements and arrow parts become small sketched strokes, all placed from the
 * same line start.
 */
import { type Point, translate } from '@common/geometry/point';
import { paperColor } from '../style/palette';
import { sketch } from '../style/sketch';
import { type LaidOutLine, lineStart, superscriptScale, type WrittenBlock } from '../text/handLines';
import { StillPaths } from './SketchPaths';
import { animation, fadeIn, phase, reducedFadeMs, type ViewTiming } from './viewTiming';

interface Hand {
  color: string;
  seed: number;
  timing: ViewTiming;
  bold?: boolean;
  /** An outline of paper, for words that may lie on lines. */
  hasHalo?: boolean;
}

const writingEasing = 'cubic-bezier(0.3, 0.1, 0.4, 1)';
/**
 * This floor can outlast a line's slice: four lines in 400 ms get 100 each but take 140, so each
 * starts while the one before is still being written.
 */
const leastLineMs = 140;
const superscriptRiseEm = 0.42;
const boldOutlineEm = 1 / 28;
const glyph = { riseEm: 0.3, headEm: 0.28, headSpread: 0.75, widthEm: 1 / 15, leastWidth: 1.5, seedStride: 31 };
export const haloWidth = 6;

/** The lines of a block, written one after another. */
export function WrittenView({ written, seed, timing, ...hand }: Hand & { written: WrittenBlock }) {
  // Slices are equal however long the lines are: three lines in 900 ms start at 0, 300 and 600. A
  // block without lines yields an empty list, so there is no division by zero.
  const count = written.lines.length;
  return [...written.lines.entries()].map(([row, line]) => (
    <HandLine
      key={row}
      {...hand}
      line={line}
      start={lineStart(written, row)}
      fontSize={written.fontSize}
      seed={seed + row}
      timing={phase(timing, row / count, (row + 1) / count)}
    />
  ));
}

function HandLine(props: Hand & { line: LaidOutLine; start: Point; fontSize: number }) {
  const { line, start, fontSize, color, seed, timing } = props;
  const reveal = timing.isReducedMotion
    ? fadeIn(reducedFadeMs, timing.delayMs)
    : animation('wb-write', Math.max(leastLineMs, timing.durationMs), writingEasing, timing.delayMs);
  // The halo wins over bold when both are set. Painting its stroke before the fill keeps the
  // letters at full weight, with half the width showing on each side. Bold instead strokes in the
  // text's own colour: at a font size of 28 the stroke is 1 wide and thickens each edge by 0.5.
  const outline = props.hasHalo
    ? { stroke: paperColor, strokeWidth: haloWidth, paintOrder: 'stroke' }
    : props.bold && { stroke: color, strokeWidth: fontSize * boldOutlineEm };

  return (
    <g style={reveal}>
      {[...line.parts.entries()].map(([position, part]) =>
        part.kind === 'arrow' ? (
          <ArrowGlyph
            key={position}
            start={translate(start, part.x, 0)}
            width={part.width}
            fontSize={fontSize}
            color={color}
            seed={seed + glyph.seedStride * position}
          />
        ) : (
          <text
            key={position}
            x={start.x + part.x}
            y={start.y - (part.isSuperscript ? superscriptRiseEm * fontSize : 0)}
            fontSize={fontSize * (part.isSuperscript ? superscriptScale : 1)}
            fill={color}
            className="whitespace-pre"
            {...outline}
          >
            {part.text}
          </text>
        ),
      )}
    </g>
  );
}

/**
 * At a font size of 20 the shaft lies 6 above the baseline, and the barbs start 5.6 behind the tip
 * and 4.2 above and below it. The stroke would be 1.33 wide there, so the least width of 1.5
 * applies; the font size takes over from 22.5.
 */
function ArrowGlyph(props: { start: Point; width: number; fontSize: number; color: string; seed: number }) {
  const { start, width, fontSize, color, seed } = props;
  const tail = translate(start, 0, -glyph.riseEm * fontSize);
  const tip = translate(tail, width, 0);
  const head = glyph.headEm * fontSize;
  const barbs = [-1, 1].map((side) => translate(tip, -head, side * glyph.headSpread * head));
  const strokeWidth = Math.max(glyph.leastWidth, fontSize * glyph.widthEm);
  // Shaft and barbs all run towards the tip, so the three strokes meet there. Each has its own
  // seed, or they would share one wobble.
  const paths = [tail, ...barbs].flatMap((from, index) =>
    sketch.line(from, tip, { seed: seed + index, stroke: color, strokeWidth, roughness: 0.7, isSingleStroke: true }),
  );
  return <StillPaths paths={paths} />;
}
