/*
 * Checks how text is cut into script runs, and how those runs are measured and laid out as pen
 * strokes. Widths and boxes are compared with worked numbers. The last cases check the stroke font
 * itself by laying out one character at a time.
 */
import { describe, expect, it } from 'vitest';
import { handwritingWidth, layOutHandwriting } from './handwriting';
import { scriptRuns } from './scriptRuns';

describe('scriptRuns', () => {
  // After `_` a letter is lowered only if a lone letter stands before it, so `file_name` stays
  // whole. An ungrouped `^` takes one letter or a whole number, which leaves the b of `x^ab` on
  // the line.
  it.each([
    ['H₂O', 'base H, sub 2, base O'],
    ['H_2O', 'base H, sub 2, base O'],
    ['CO_2', 'base CO, sub 2'],
    ['a_i', 'base a, sub i'],
    ['file_name', 'base file_name'],
    ['x^ab', 'base x, super a, base b'],
    ['10^23', 'base 10, super 23'],
    ['e^-x', 'base e, super -x'],
    ['x⁻¹', 'base x, super -1'],
    ['e^{x+1}', 'base e, super x+1'],
    ['a^(n-1)', 'base a, super n-1'],
    ['x^{}y', 'base xy'],
    ['2^', 'base 2^'],
  ])('cuts %s', (text, expected) => {
    const runs = scriptRuns(text).map((run) => `${run.level} ${run.text}`);
    expect(runs.join(', ')).toBe(expected);
  });
});

describe('handwriting', () => {
  // At size 42 a font unit is 2 points, so the 25.2 units of `hi` give 50.4. Characters without a
  // glyph add no width.
  it.each([
    ['hi', 42, 50.4],
    ['x²', 21, 24.8976],
    [' ', 21, 10],
    ['é🙂\t', 21, 0],
  ])('measures "%s"', (text, size, width) => {
    expect(handwritingWidth(text, size)).toBeCloseTo(width);
  });

  it('anchors the text, and lets only scripts change the height of its box', () => {
    const centered = layOutHandwriting('hi', 100, 50, 42).box;
    // The baseline is 50 + 21 = 71, so the box runs from 71 - 23 * 2 = 25 to 71 + 12 * 2 = 95.
    expect(centered).toMatchObject({ x: expect.closeTo(74.8), y: 25, height: 70 });
    expect(layOutHandwriting('gy', 100, 50, 42, 'left').box).toMatchObject({ x: 100, y: 25, height: 70 });
    expect(layOutHandwriting('x^2', 100, 50, 42).box.y).toBeLessThan(25);
    expect(layOutHandwriting('--', 100, 50, 42, 'left').strokes[1]?.[0]).toEqual([expect.closeTo(151.68), 53]);
  });

  /** In font units: at this size and anchor nothing is scaled or moved. */
  const strokesOf = (character: string) => layOutHandwriting(character, 0, 11.5, 21, 'left').strokes;

  it('has a glyph within the bounds for every printable character', () => {
    for (let code = 33; code < 127; code++) {
      const character = String.fromCharCode(code);
      const points = strokesOf(character).flat();
      const outside = points.filter(([x, y]) => x < -8 || x > 33 || y < -3 || y > 34);
      // A character without a glyph would yield no points and pass the bounds check, so the count
      // is checked too.
      expect(points.length, character).toBeGreaterThan(1);
      expect(outside, character).toEqual([]);
    }
  });

  it('ends every small letter where the next one begins', () => {
    for (const letter of 'abcdefghijklmnopqrstuvwxyz') {
      const ends = strokesOf(letter).flatMap((stroke) => stroke.slice(-1));
      const joins = ends.some(([x, y]) => y === 17 && Math.abs(x - handwritingWidth(letter, 21)) < 1.5);
      expect(joins, letter).toBe(true);
    }
  });
});
