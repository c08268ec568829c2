/*
 * Runs the phrase patterns and word comparisons over tables of examples, without the rest of the
 * app. A pattern row pairs phrases that must match with lookalikes that must not, so a change that
 * widens or narrows a pattern shows up here. The same pattern may fill several rows, and the row's
 * index names the failing one.
 */
import { expect, it } from 'vitest';
import { checkInPattern, dismissalPattern, thatWasWrongPattern } from './phrases';
import { recallCoversQuery, sameWords } from './words';

it.each([
  [
    checkInPattern,
    ['Hey, Pavu, are you still on it?', 'hello', 'how’s it going'],
    ['are you done with it', 'status bar'],
  ],
  [thatWasWrongPattern, ['ok, pavu. that is not what I meant!', 'wrong answer'], ['that was wrong, try again']],
  [
    dismissalPattern,
    [
      'Okay Pavu, bye now',
      "thanks, that's all",
      'never mind, close it',
      'Bye-bye!',
      'Close.',
      'Close the portal, please.',
    ],
    ['closest cafe', 'say bye', 'Close this tab.', 'Close it.', 'Dismiss the alert', 'Never mind, close this tab.'],
  ],
  [
    dismissalPattern,
    ['See you later', 'That’s all I need for now, thank you', "Bye, I'm off to lunch", 'goodbye pavu'],
    ["That's all wrong", 'Goodbye in French?', 'See you at six, write that', 'Never mind the typo', 'Close-up, please'],
  ],
  [
    dismissalPattern,
    ['Bye Pablo.', 'See you next week.', 'See you on Monday', "That's all I wanted to know.", "That's all for a while"],
    ['Close... this tab.', 'Close, uh, the window', 'Never mind, open my mail.', 'Close later'],
  ],
])('tells a phrase from a request that only resembles it (%#)', (pattern, phrases, others) => {
  // Matches and lookalikes go through one filter, so a missed phrase and a lookalike let in both
  // break the equality.
  expect([...phrases, ...others].filter((text) => pattern.test(text))).toEqual(phrases);
});

it('compares words in any script, without case or punctuation', () => {
  expect(sameWords('Где это?', 'где, это')).toBe(true);
  expect(sameWords('Где это?', 'что это')).toBe(false);
});

// The recalled words must open the query. Two further words ("in Paris") are tolerated and four
// are not; a query shorter than the recall, or an empty one, is not covered.
it.each([
  ['what is the weather', 'What is the weather in Paris?', true],
  ['one two three', 'one two three four five', true],
  ['what is the weather', 'what is the weather in paris tomorrow please', false],
  ['is the weather', 'what is the weather', false],
  ['what is the weather', 'what is the', false],
  ['', '', false],
])('lets a recall of "%s" stand for "%s": %s', (prefetched, query, covers) => {
  expect(recallCoversQuery(prefetched, query)).toBe(covers);
});
