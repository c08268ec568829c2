/*
 * Checks where growing text may be cut, for a voice that takes one piece at a time and for a live
 * one. The rows cover short openings, open markup, overlong text and scripts with other
 * punctuation.
 */
import { expect, test } from 'vitest';
import { takeCompleteSentence, takeLiveChunks } from './speechCuts';

const words = (count: number) => 'word '.repeat(count);

// "Well," is shorter than the 14 needed for a first clause, and later commas are not tried, so
// that row runs to the full stop. Forty words are too long but hold no comma to cut at.
test.each([
  ['Okay so here is the thing, we rename it. ', true, 'Okay so here is the thing,'],
  ['Okay so here is the thing, we rename it. ', false, 'Okay so here is the thing, we rename it.'],
  ['Well, let me think, yes. ', true, 'Well, let me think, yes.'],
  ["it's 42. that", false, "it's 42."],
  ['72 degrees, and', true, '72 degrees,'],
  ['777, '.repeat(7), false, '777, '.repeat(6).trim()],
  ['Hi. Yes. That works fine. Next', false, 'Hi. Yes. That works fine.'],
  ['He said "that is all." Then', false, 'He said "that is all."'],
  ['<soft>This is quiet. Very</soft>', false, undefined],
  [`${words(10)}a, ${words(10)}b, ${words(20)}`, false, `${words(10)}a, ${words(10)}b,`],
  [words(40), false, undefined],
  ['好。我来看看。然后', false, '好。我来看看。'],
  ['そうですね。', false, 'そうですね。'],
  ['他说：「真的吗？', false, undefined],
  ['他说：「真的吗？！」然后', false, '他说：「真的吗？！」'],
  ['事情是这样的，我们', true, '事情是这样的，'],
  [`${'很'.repeat(30)}，${'长'.repeat(31)}`, false, `${'很'.repeat(30)}，`],
  ['यह एक पक्षी है। वह', false, 'यह एक पक्षी है।'],
  ['هل أرسلها الآن؟ سوف', false, 'هل أرسلها الآن؟'],
  ['นกกระสาเป็นนกน้ำ มันกินปลา', false, 'นกกระสาเป็นนกน้ำ'],
])('the first piece of %j', (text, acceptsClause, sentence) => {
  // The optional chaining turns a null result into the undefined of the table.
  expect(takeCompleteSentence(text, acceptsClause)?.sentence).toBe(sentence);
});

// The trailing "en" waits because it may be the start of a longer word.
test.each([
  ['Sure, I can help. Well, let me', 'Sure, I can help. ', 'Well, ', 'let me'],
  ['好的。那么，我们', '好的。', '那么，', '我们'],
  ['[slowly, and. calm', '', '', '[slowly, and. calm'],
  [`${words(38)}en`, '', words(38), 'en'],
  [`<soft>${words(38)}`, '', '', `<soft>${words(38)}`],
])('the live chunks of %j', (text, sentences, clauses, rest) => {
  expect(takeLiveChunks(text)).toEqual({ sentences, clauses, rest });
});
