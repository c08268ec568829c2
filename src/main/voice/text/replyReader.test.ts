/*
 * Checks that a reply is read the same sentence by sentence and live, wherever its stream is cut.
 * `voiced` feeds the same pieces through both ways of cutting and returns both results, and the
 * tables pair each text with the one reading that both must give. The last cases fix the language,
 * since Latin letters alone cannot tell English from Spanish.
 */
import { everyCutOf } from '@dev/testing/cuts';
import { expect, test } from 'vitest';
import { ReplyReader } from './replyReader';
import { takeCompleteSentence, takeLiveChunks } from './speechCuts';

/** What a voice is given of a reply that comes in these pieces: sentence by sentence, and live. */
function voiced(pieces: string[], language: string | null = null): string[] {
  // Each way needs its own reader, because a reader keeps counting words from call to call and a
  // shared one would count the reply twice.
  const [sentenceReader, liveReader] = [new ReplyReader(() => language), new ReplyReader(() => language)];
  let [bySentence, live, pending, unsent] = ['', '', '', ''];
  for (const piece of pieces) {
    pending += piece;
    // One piece can complete several sentences, so this goes on until the remaining text has to
    // wait.
    for (let taken = takeCompleteSentence(pending, false); taken; taken = takeCompleteSentence(pending, false)) {
      // The slice is taken from `pending` because `taken.sentence` is trimmed, and the joined
      // result would lose its spaces. The rest goes along as upcoming text, so that an opening
      // like "1." can take its script from the first letter after it.
      bySentence += sentenceReader.read(pending.slice(0, pending.length - taken.rest.length), taken.rest);
      pending = taken.rest;
    }
    const { sentences, clauses, rest } = takeLiveChunks(unsent + piece);
    // Sentences are read before clauses, as in the text, because the word counts of the first call
    // influence the second.
    live += liveReader.read(sentences, clauses + rest) + liveReader.read(clauses);
    unsent = rest;
  }
  // Text without a closing boundary is still waiting here and would be missing from the result
  // without this last read.
  return [bySentence + sentenceReader.read(pending), live + liveReader.read(unsent)];
}

/**
 * Several rows differ only in what surrounds a sign. "5 - 10 seconds" is a range because a counted
 * word follows, while "3 - 10 is less" and "3 - 5 would be" are subtractions. The quoted Russian
 * word is one foreign word among four Latin ones, a share of 0.2, which stays within the limit of
 * 0.25 and leaves the sentence English.
 */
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
  ['b^2 - 4ac > 0, sin x - cos x < 1', 'b squared minus 4ac is greater than zero, sin x minus cos x is less than one'],
  ['10 - 3 is 7, 3 - 10 is less', 'ten minus three is seven, three minus ten is less'],
  ['b - a is five - two, a·b, 2x-3y', 'b minus a is five minus two, a times b, 2x minus 3y'],
  ['profit = revenue - cost, if price > 100', 'profit equals revenue minus cost, if price is greater than one hundred'],
  ['$5 million, $2.50 billion, $1', 'five million dollars, two point five zero billion dollars, one dollar'],
  ['open settings > privacy > camera', 'open settings, privacy, camera'],
  ['step 2 - a tab opens in 5 - 10 seconds', 'step two - a tab opens in five - ten seconds'],
  ['view > zoom > 100%, settings > 2-step', 'view, zoom, 100 percent, settings, two-step'],
  ['gate b - 12 minutes, 10-20% off', 'gate b - twelve minutes, 10-20 percent off'],
  ["it's -5 outside, x = -b, (-3, -4)", "it's minus five outside, x equals minus b, (minus three, minus four)"],
  ['3 - 5 would be -2, x = 3 - 5 in all', 'three minus five would be minus two, x equals three minus five in all'],
  [
    '1990 - 1995 = y, 180° - θ',
    'one thousand nine hundred ninety minus one thousand nine hundred ninety-five equals y, one hundred eighty degrees minus theta',
  ],
  ['b - a tells, at x - 2 it ends', 'b minus a tells, at x minus two it ends'],
  ['so (n - k)! is less, since 1/2 is', 'so (n minus k) factorial is less, since one half is'],
  ['if count > limit, 5 figs - 2 figs = 3', 'if count is greater than limit, five figs minus two figs equals three'],
  ['sure - x = 5, revenue - cost = profit', 'sure - x equals five, revenue minus cost equals profit'],
  ['so - speed = way over time, $5 - $10', 'so - speed equals way over time, five dollars - ten dollars'],
  ['1453. that is when', 'one thousand four hundred fifty-three. that is when'],
  ['balance > -100', 'balance is greater than minus one hundred'],
  ['there are n - 1 choices', 'there are n minus one choices'],
  ["x = 5 - that's it", "x equals five - that's it"],
  ['the word "спасибо" has 7 letters', 'the word "спасибо" has seven letters'],
  ['let me look. пал в 1453 году.', 'let me look. пал в 1453 году.'],
];

/**
 * Each text is paired with itself, so the test below proves that it comes back unchanged. "iPhone
 * 15." keeps its digits although its own letters are Latin, because three Russian words came
 * before it and the counts for the whole reply no longer look English.
 */
const asWritten = [
  'sure - opening your mail',
  "ok - it's plan b - i think · this one - ten dollars",
  '9:30-10:00, 9:30 - 10:00, 9-10:30, 9am - 5pm',
  "the 1990s-2000s, due 3/4, at 3:45! is it? it isn't! of course",
  '€922.50, £1,200, 922.50 €, €5-10, €1 000, $5-10, $5 to $10 million, $5m',
  '1453 год: город пал, 2 + 2 = 4. iPhone 15.',
  '1. Откройте меню. 2. Нажмите тут.',
  '2 + 2 = 4. Это просто.',
  'Windows 11, конечно, стоит $100.',
  '它在1453年陷落。「真的吗？！」有50%。',
  'यह 1453 में हुआ। سقطت عام 1453؟ το 1453 έπεσε',
].map((text) => [text, text]);

test.each([...readings, ...asWritten])('%j is read as %j wherever the stream is cut', (written, spoken) => {
  for (const pieces of everyCutOf(written)) expect(voiced(pieces)).toEqual([spoken, spoken]);
});

// "es" keeps the digits even though the script would pass as English.
test.each([
  ['es', 'son 20 euros'],
  ['en', 'son twenty euros'],
])('with %s chosen, Latin letters are read as %j', (language, spoken) => {
  expect(voiced(['son 20 euros'], language)).toEqual([spoken, spoken]);
});
