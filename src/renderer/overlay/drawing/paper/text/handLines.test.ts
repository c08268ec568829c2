/*
 * Checks exponents, arrows, wrapping and alignment with a simple measure, so that each expected
 * position can be worked out by hand.
 */
import { expect, test } from 'vitest';
import { layOutLine, lineStart, superscriptRuns, wrapText, writeLines } from './handLines';

/**
 * Each character is half the font size wide, which is 10 at size 20.
 */
const measure = (text: string, fontSize: number) => (text.length * fontSize) / 2;

// Square brackets mark raised runs. Braces may hold 12 characters at most, so the 13 letters stay
// as typed.
test.each([
  ['x²', 'x[2]'],
  ['x⁻¹ + y', 'x[−1] + y'],
  ['e^{i pi}!', 'e[i pi]!'],
  ['a^b^c', 'a[b][c]'],
  ['x^2n', 'x[2n]'],
  ['n^{abcdefghijklm}', 'n^{abcdefghijklm}'],
  ['a ^ b', 'a ^ b'],
  ['a_i', 'a_i'],
])('%s is written as %s', (text, expected) => {
  const runs = superscriptRuns(text).map((run) => (run.isSuperscript ? `[${run.text}]` : run.text));
  expect(runs.join('')).toBe(expected);
});

test('arrows and exponents take their drawn width, whatever spaces surround them', () => {
  const line = layOutLine('a -> x²', 20, measure);
  // The arrow starts 6.4 after the 10 wide a and takes up 37.8 with its gaps; the exponent follows
  // the x after 0.8 more.
  expect(line.parts.map((part) => part.x)).toEqual([0, 16.4, 47.8, 58.6].map((x) => expect.closeTo(x)));
  expect(line.width).toBeCloseTo(66.2);
  expect(layOutLine('a→x^2', 20, measure)).toEqual(line);
});

test('words wrap without being broken, and each line is aligned by itself', () => {
  const lines = wrapText(' one  two extraordinary end ', 20, 80, measure);
  expect(lines.map((line) => line.parts)).toMatchObject([
    [{ text: 'one two' }],
    [{ text: 'extraordinary' }],
    [{ text: 'end' }],
  ]);
  const block = writeLines(lines, 20, 200, 100, 'right');
  // The lines are 70, 130 and 30 wide, and each ends at 200.
  expect([0, 1, 2].map((row) => lineStart(block, row).x)).toEqual([130, 70, 170]);
  expect(wrapText(' ', 20, 80, measure)).toEqual([]);
});
