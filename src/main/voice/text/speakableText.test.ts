/*
 * Checks that numbers and signs read the same however a text is split into pieces. `streamed`
 * pushes the pieces through a new stream and joins all it returns, and the tests compare that with
 * the expected words or with the unsplit text.
 */
import { expect, test } from 'vitest';
import { SpeakableTextStream } from './speakableText';
import { spokenFormOf } from './spokenForm';

function streamed(pieces: string[]): string {
  const stream = new SpeakableTextStream();
  // The flush has to come after the last push, since a number at the very end may still be held
  // back.
  return pieces.map((piece) => stream.push(piece)).join('') + stream.flush();
}

const readings = [
  ['$5.50, $5.00 or $2.5', 'five dollars fifty, five dollars or two point five dollars'],
  ['1,234,567.89', 'one million two hundred thirty-four thousand five hundred sixty-seven point eight nine'],
  ['105, 90, 0.5 and 007.', 'one hundred five, ninety, zero point five and zero zero seven.'],
  ['100000000000', 'one hundred billion'],
  ['1000000000002', `one ${'zero '.repeat(11)}two`],
  ['at 3:45, 1.2.3, 3rd, x2, 12,34', 'at 3:45, 1.2.3, 3rd, x2, 12,34'],
  ['2 * 3 + 4 = 10', 'two times three plus four equals ten'],
  ['x ≤ 5², 2×π', 'x is at most five squared, two times pi'],
  ['a == b, a <= b, x != y', 'a is equal to b, a is less than or equal to b, x is not equal to y'],
  ['x!=y', 'x is not equal to y'],
  ['x^(n+1), x^2, x^2.5', 'x to the power of n plus one, x squared, x to the power of 2.5'],
  ['1/2 of 5/8 is not 50% on 12/25/2026', 'one half of 5 over 8 is not 50 percent on 12/25/2026'],
  ['1/2.5, 3.1/2 and 1/2,000', '1 over 2.5, 3.1 over 2 and 1/2,000'],
  ['$5/month or $5/$10', 'five dollars/month or five dollars/ten dollars'],
  ['n! is the product, so x! Then', 'n factorial is the product, so x! Then'],
  ['x-y, a - b, e-mail, T-shirt', 'x minus y, a minus b, e-mail, T-shirt'],
  ['sqrt(x)', 'the square root of x'],
  [' cats vs. dogs & 20°, e.g. here ', ' cats versus dogs and twenty degrees, for example here '],
  ['[half-laugh] <emphasis>a+b</emphasis> it is', '[half-laugh] <emphasis>a plus b</emphasis> it is'],
];

test.each(readings)('%j is read out', (written, spoken) => {
  // The expected words include readings that `spokenFormOf` makes, such as "one half" for "1/2".
  expect(spokenFormOf(streamed([written]))).toBe(spoken);
});

test.each(readings)('%j reads the same wherever the stream is cut', (written) => {
  const whole = streamed([written]);
  // Single characters are the finest split, and the loop then tries each cut into two pieces that
  // are not empty.
  expect(streamed([...written])).toBe(whole);
  for (let cut = 1; cut < written.length; cut++) {
    expect(streamed([written.slice(0, cut), written.slice(cut)])).toBe(whole);
  }
});

test('only the unfinished number waits', () => {
  const stream = new SpeakableTextStream();
  // "$1,2" may still grow, so only the words before it are expected now. With "50" it becomes
  // "$1,250".
  expect(stream.push('it costs $1,2')).toBe('it costs ');
  expect(stream.push('50 today')).toBe('one thousand two hundred fifty dollars today');
});
