/*
 * Turns a mark op in screenshot pixels into a mark in display points and puts it on the board. The
 * fields are clamped and scaled first, then a path is held to its length limit and words step
 * aside from what they would cover. Tone and ink cost come last, because both depend on the
 * finished mark.
 */
import { markBounds } from '@common/drawing/markBounds';
import type { ScreenMark, ScreenMarkOf } from '@common/drawing/screenMark';
import { type Point, pathLength, pointFromPair, translate } from '@common/geometry/point';
import { displayRectToScreenshot } from '@common/geometry/spaces';
import { oneOf } from '@common/json';
import { isFiniteNumber } from '@common/numbers';
import { scaleOf, toneIfKnown } from '../drawingScreen';
import { stepAside } from '../placement/stepAside';
import { maximumMarkLengths, maximumPathPoints } from '../protocol';
import { rememberIfAffordable } from './costs';
import { leaveOut, type OpReader, type OpReading } from './opReading';
import { type Fields, fieldsOf, num, optionalStr, vec2List } from './values';

type WordMark = ScreenMarkOf<'pill' | 'badge' | 'text' | 'write'>;

const maximumMarks = 80;
const maximumStepsAside = 3;
const lowestPosition = -5000;
const largestMeasure = 20_000;
/** In display points. One path must not use up the ink of all the others. */
const maximumPathLength = 100_000;

export const readMark: OpReader = (op, reading) => {
  const { id, board, screen } = reading;
  if (board.all('mark').length >= maximumMarks)
    return leaveOut(reading, 'too many marks on screen; some were left out');
  const asked = markInDisplayPoints(fieldsOf(op.mark), scaleOf(screen));
  if (!asked) return null;
  // Measured after scaling. At a scale of 2, a stroke from -5000 to 20,000 is 50,000 points long,
  // so two such strokes just fit and a third is too much.
  if (asked.kind === 'path' && pathLength(asked.points.map(pointFromPair)) > maximumPathLength) {
    return leaveOut(reading, 'a path was too long to draw, so it was left out');
  }

  const mark = isWordMark(asked) ? steppedAside(asked, reading) : asked;
  // Sampled where the mark ends up, since words may have left the place that was asked for. An
  // unknown tone counts as dark.
  const tone = toneIfKnown(screen, displayRectToScreenshot(markBounds(mark), screen)) ?? 'dark';
  return rememberIfAffordable({ type: 'mark', id, mark, tone, dashed: op.dashed === true }, reading);
};

function markInDisplayPoints(raw: Fields, scale: Point): ScreenMark | null {
  const across = (value: unknown) => num(value, 0, lowestPosition, largestMeasure) * scale.x;
  const down = (value: unknown) => num(value, 0, lowestPosition, largestMeasure) * scale.y;
  // A length has no direction, so it takes the mean of both scales, which keeps a circle round. A
  // radius of 28 at scales 2 and 1 becomes 42.
  const length = (value: unknown, usual: number) => (num(value, usual, 1, largestMeasure) * (scale.x + scale.y)) / 2;
  const { kind } = raw;
  const at = { x: across(raw.x), y: down(raw.y) };
  const frame = { ...at, w: length(raw.w, 80), h: length(raw.h, 40) };

  switch (kind) {
    case 'circle':
      return { kind, ...at, r: length(raw.r, 28) };
    case 'box':
      // The corner radius never exceeds half the height: a box 40 high turns an r of 50 into 20.
      // Without a numeric r the field stays absent.
      return { kind, ...frame, ...(isFiniteNumber(raw.r) && { r: Math.min(length(raw.r, 0), frame.h / 2) }) };
    case 'region': {
      const label = optionalStr(raw.label, maximumMarkLengths.region);
      return { kind, ...frame, ...(label && { label }) };
    }
    case 'highlight':
      return { kind, ...frame };
    case 'underline':
      return { kind, ...at, w: frame.w };
    case 'arrow':
    case 'line':
      return { kind, x1: across(raw.x1), y1: down(raw.y1), x2: across(raw.x2), y2: down(raw.y2) };
    case 'path': {
      const points = vec2List(raw.points, maximumPathPoints);
      if (points.length < 2) return null;
      return { kind, points: points.map(([x, y]) => [across(x), down(y)]), closed: raw.closed === true };
    }
    case 'pill':
    case 'badge':
    case 'text':
    case 'write':
      return wordMark(kind, raw, at, length(raw.size, 42));
    default:
      return null;
  }
}

function wordMark(kind: WordMark['kind'], raw: Fields, at: Point, handSize: number): WordMark | null {
  const text = optionalStr(raw.text, maximumMarkLengths[kind]);
  if (!text) return null;
  const align = oneOf(raw.align, ['left', 'center'], 'center');
  // The same raw size is read in two ways: here as a name, for the hand below as a number already
  // scaled to points.
  if (kind === 'text')
    return { kind, ...at, text, size: oneOf(raw.size, ['small', 'normal', 'large'], 'normal'), align };
  // The hand has no accents. Split from its letter, an accent is all that it leaves out.
  if (kind === 'write') return { kind, ...at, text: text.normalize('NFD'), size: handSize, align };
  return { kind, ...at, text };
}

function isWordMark(mark: ScreenMark): mark is WordMark {
  // Only the four word kinds carry a text field. A region's words are in its label, so a region
  // neither steps aside nor counts as words.
  return 'text' in mark;
}

/** Words move off the cards, stages and earlier words that they would cover. */
function steppedAside(asked: WordMark, { board, screen }: OpReading): WordMark {
  const words = board.all('mark').flatMap(({ mark }) => (isWordMark(mark) ? markBounds(mark) : []));
  // The new mark is not on the board yet, so it cannot be an obstacle to itself.
  const obstacles = [...board.stageRects(), ...words];
  let mark = asked;
  for (let step = 0; step < maximumStepsAside; step++) {
    // Measured anew in each step, since a shift off one obstacle can land the words on another.
    // After three steps they stay where they are.
    const shift = stepAside(markBounds(mark), obstacles, screen.displayBounds);
    if (!shift) break;
    mark = translate(mark, shift.x, shift.y);
  }
  return mark;
}
