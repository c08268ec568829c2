/*
 * Places circles, boxes, regions, underlines and highlights, either at coordinates or around a
 * target. `markFunction` picks the form; the `on` forms first work out bounds from the target's
 * rectangle, usually with some padding. Both forms end in `screen.addMark`, which gets the mark,
 * its options and the box that the mark takes up.
 */
import { clamp, isFiniteNumber } from '@common/numbers';
import { type Box, maximumMarkLengths } from '../../protocol';
import { numberOr, type Options, optionsOf, textOf } from '../arguments';
import { boxAround, type MarkedScreen } from './markedScreen';
import { markFunction } from './markFunction';
import type { Target } from './screenItems';

// The marks that go around, under or over a thing.

export const circle = markFunction({
  at: (screen, x, y, r, options) => addCircle(screen, x, y, numberOr(r, 28), optionsOf(options)),
  on: (screen, target, options) => encircle(screen, target, optionsOf(options)),
});

export const box = markFunction({
  at: (screen, x, y, w, h, options) =>
    addBox(screen, { x, y, w: numberOr(w, 80), h: numberOr(h, 40) }, optionsOf(options)),
  on: (screen, target, options) => addBox(screen, padded(target, optionsOf(options), 6), optionsOf(options)),
});

export const region = markFunction({
  at: (screen, x, y, w, h, options) =>
    addRegion(screen, { x, y, w: numberOr(w, 100), h: numberOr(h, 60) }, optionsOf(options)),
  on: (screen, target, options) => addRegion(screen, padded(target, optionsOf(options), 10), optionsOf(options)),
});

export const underline = markFunction({
  at(screen, x, y, width, options) {
    // The line has no height of its own, so its box is made 8 high, centred on it.
    const w = numberOr(width, 80);
    return screen.addMark({ kind: 'underline', x, y, w }, optionsOf(options), { x, y: y - 4, w, h: 8 });
  },
  on: (screen, { x, w, bottom }, options) =>
    screen.addMark({ kind: 'underline', x, y: bottom + 3, w }, optionsOf(options), { x, y: bottom, w, h: 6 }),
});

export const highlight = markFunction({
  at(screen, x, y, w, h) {
    const band = { x, y, w: numberOr(w, 80), h: numberOr(h, 24) };
    return screen.addMark({ kind: 'highlight', ...band }, {}, band);
  },
  // The band is drawn 4 wider on each side and 3 higher above and below, but the box passed on is
  // the bare target.
  on: (screen, target, options) =>
    screen.addMark({ kind: 'highlight', ...grown(target, 4, 3) }, optionsOf(options), target),
});

/** A true circle around a panel or a line of text would cover its neighbours, so those get rounded boxes. */
function encircle(screen: MarkedScreen, target: Target, options: Options) {
  // The order of the cases matters, since a large panel that is nearly square would otherwise
  // reach the circle case. A 30 by 30 icon gets a circle with a radius of 27, the larger of 15 +
  // 12 and 15 + 10.
  const { w, h } = target;
  if (w > 150 && h > 60) return addBox(screen, padded(target, options, 10), { ...options, r: 16 });
  if (w > 280 && w > 8 * h) return addBox(screen, padded(target, options, 6), { ...options, r: 10 });
  if (w <= 1.8 * h) return addCircle(screen, target.cx, target.cy, Math.max(w / 2 + 12, h / 2 + 10), options);

  // What is left is a word or short phrase, which gets a capsule. A target of 200 by 30 is padded
  // to 214 by 44, then widened by 13.2 on each side so that the round ends of radius 22 stay off
  // the words.
  const body = padded(target, options, 7);
  return addBox(screen, grown(body, 0.3 * body.h, 0), { ...options, r: body.h / 2 });
}

function addCircle(screen: MarkedScreen, x: number, y: number, r: number, options: Options) {
  return screen.addMark({ kind: 'circle', x, y, r }, options, boxAround([x, y], 2 * r, 2 * r));
}

function addBox(screen: MarkedScreen, bounds: Box, options: Options) {
  // A corner radius above half the height is cut to that half; without a usable number, `r` stays
  // undefined.
  const r = isFiniteNumber(options.r) ? clamp(options.r, 0, bounds.h / 2) : undefined;
  return screen.addMark({ kind: 'box', ...bounds, r }, options, bounds);
}

/** A region carries its label inside the frame, so it gets no pill. */
function addRegion(screen: MarkedScreen, bounds: Box, { label: words, ...options }: Options) {
  const label = words ? textOf(words, maximumMarkLengths.region) : undefined;
  return screen.addMark({ kind: 'region', ...bounds, label }, options, bounds);
}

function padded(target: Box, options: Options, usualPad: number): Box {
  // A program's own `pad` replaces the usual one, and a negative one shrinks the box.
  const pad = numberOr(options.pad, usualPad);
  return grown(target, pad, pad);
}

function grown({ x, y, w, h }: Box, across: number, down: number): Box {
  return { x: x - across, y: y - down, w: w + 2 * across, h: h + 2 * down };
}
