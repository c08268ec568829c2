/*
 * Defines the marks that carry words: pills, numbered badges, typed text and handwriting. Each is
 * built from an `at` function for a given place and an `on` function for a target, and both end in
 * the screen's `addMark`. The box passed along with a mark is an estimate from character counts,
 * and the screen remembers it so that later words can keep clear of it. A wrong measure therefore
 * misplaces other words too.
 */
import type { MarkAlignment, PointPair } from '@common/drawing/screenMark';
import { clamp, isFiniteNumber } from '@common/numbers';
import { maximumMarkLengths } from '../../protocol';
import { type Options, optionsOf, textOf } from '../arguments';
import { boxAround, estimateTextWidth, type MarkedScreen } from './markedScreen';
import { type MarkFunction, markFunction } from './markFunction';

const badgeSide = 26;
const badgeInset = 14;
const textSizes = { small: 12, normal: 16, large: 24 };
const handSizes = new Map<unknown, number>([
  ['small', 26],
  ['large', 72],
  ['huge', 130],
]);
const normalHandSize = 42;

export const pill = markFunction({
  at: (screen, x, y, words, options) => screen.pillAt([x, y], words, optionsOf(options)),
  on: (screen, target, words, options) => screen.pillBeside(target, words, optionsOf(options).side),
});

export const badge = markFunction({
  at: addBadge,
  // The badge is centred 14 left of the target's left edge. The floor of 14 keeps all of its
  // 26-wide box on screen: for a target at x = 5, 5 − 14 = −9 becomes 14.
  on: (screen, { x, cy }, number) =>
    addBadge(screen, Math.max(badgeInset, x - badgeInset), Math.max(badgeInset, cy), number),
});

function addBadge(screen: MarkedScreen, x: number, y: number, number: unknown) {
  const text = textOf(number ?? 1, maximumMarkLengths.badge);
  return screen.addMark({ kind: 'badge', x, y, text }, {}, boxAround([x, y], badgeSide, badgeSide));
}

export const text = freeWords((words, options) => {
  const text = textOf(words, maximumMarkLengths.text);
  // An unknown size, such as 'huge', which handwriting does accept, falls back to 'normal'.
  const size = options.size === 'small' || options.size === 'large' ? options.size : 'normal';
  return { mark: { kind: 'text', text, size }, w: estimateTextWidth(text, textSizes[size]), h: 24, rise: 12, room: 26 };
});

export const write = freeWords((words, options) => {
  const text = textOf(words, maximumMarkLengths.write);
  const size = handSize(options.size);
  // At the usual size of 42 the box is 67.2 high and starts 23.1 above the mark's y, so y is not
  // its middle.
  const h = 1.6 * size;
  return { mark: { kind: 'write', text, size }, w: estimateHandWidth(text, size), h, rise: 0.55 * size, room: h };
});

function handSize(size: unknown): number {
  // Numbers are clamped, so 500 gives 220; any word missing from the map gives 42.
  return isFiniteNumber(size) ? clamp(size, 14, 220) : (handSizes.get(size) ?? normalHandSize);
}

function estimateHandWidth(words: string, size: number): number {
  return words.length * size * 0.62;
}

interface MeasuredWords {
  mark: { text: string } & ({ kind: 'text'; size: keyof typeof textSizes } | { kind: 'write'; size: number });
  w: number;
  h: number;
  /** How far the top lies above the mark's y. */
  rise: number;
  /** The height to keep free beside a target. */
  room: number;
}

/** Typed and handwritten words are placed alike, and differ only in their measures. */
function freeWords(measure: (words: unknown, options: Options) => MeasuredWords): MarkFunction {
  const add = (screen: MarkedScreen, [x, y]: PointPair, { mark, w, h, rise }: MeasuredWords, options: Options) => {
    const align: MarkAlignment = options.align === 'left' ? 'left' : 'center';
    return screen.addMark({ ...mark, x, y, align }, options, {
      x: align === 'left' ? x : x - w / 2,
      y: y - rise,
      w,
      h,
    });
  };
  return markFunction({
    at: (screen, x, y, words, options) => add(screen, [x, y], measure(words, optionsOf(options)), optionsOf(options)),
    on(screen, target, words, given) {
      // `besideCenter` returns a centre, so the alignment is forced. Left-aligned words would
      // start at that point, and on the target's left side they would run back over it.
      const options: Options = { ...optionsOf(given), align: 'center' };
      const measured = measure(words, options);
      return add(screen, screen.besideCenter(target, measured.w, measured.room, options.side), measured, options);
    },
  });
}
