/*
 * Checks sketches, icons and palette through the path data and colours they return, without
 * rendering anything.
 */
import { expect, test } from 'vitest';
import { drawIcon, hasIcon, iconColorsFor } from '../icons/drawIcon';
import { iconPrimitives } from '../icons/iconPrimitives';
import { hashSeed } from './hashSeed';
import { strokeColor, textColor, tintColor } from './palette';
import { sketch } from './sketch';

const box = { x: 0, y: 0, width: 120, height: 50 };

test('a seed fixes the wobble, even one that the generator would take for none', () => {
  const draw = (seed: number) => sketch.roundedRect(box, 10, { seed, stroke: 'red', fill: 'pink' });
  // Seed 0 is raised to 1 before it reaches the generator; passed on as 0, it would make these two
  // drawings differ.
  expect(draw(0)).toEqual(draw(0));
  expect(draw(hashSeed('a'))).not.toEqual(draw(hashSeed('b')));
});

test.each([true, false])(
  'an outline is unbroken, so that it is drawn along its length (single: %s)',
  (isSingleStroke) => {
    // A radius of 25 is half the box's height, so the upright sides shrink to nothing, and each
    // pass must still have a single M.
    const [outline] = sketch.roundedRect(box, 25, { seed: 1, stroke: 'red', isSingleStroke });
    expect(outline?.passCount).toBe(isSingleStroke ? 1 : 2);
    expect(outline?.d.match(/M/g)).toHaveLength(isSingleStroke ? 1 : 2);
  },
);

test.each([17, 52])('every icon keeps to its square of %i', (size) => {
  for (const name of iconPrimitives.keys()) {
    const paths = drawIcon(name, { x: 0, y: 0 }, size, iconColorsFor('blue', false), 7);
    // Splitting leaves empty strings at both ends, which Number turns into 0, so they cannot
    // affect the maximum.
    const coordinates = paths.flatMap(({ d }) => d.split(/[MCL, ]+/).map(Number));
    expect(Math.max(...coordinates.map(Math.abs)), name).toBeLessThan(size / 2 + 2.5);
  }
});

test("a program's words reach nothing but the tables' own entries", () => {
  // Plain objects inherit a constructor property, so a lookup by property name would find one
  // where a Map does not.
  expect(['coin', 'Coin', 'constructor'].map(hasIcon)).toEqual([true, false, false]);
  expect([' Gold ', 'magenta', 'constructor'].map(strokeColor)).toEqual(['#d39b0c', 'magenta', 'constructor']);
});

test.each(['blue', '#abc', 'salmon', 'rgb(1, 2, 3)'])('words in %s can be read on its tint', (color) => {
  // A colour outside the palette is its own text colour, so a tint that came back unchanged would
  // hide the words.
  expect(tintColor(color)).not.toBe(textColor(color));
});
