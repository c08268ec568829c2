import { expect, test } from 'vitest';
import { takeCompleteSentence, takeLiveChunks } from './speechCuts';

const words = (count: number) => 'word '.repeat(count);

test.each([
  ['Okay so here is the thing, we rename it. ', true, 'Okay so here is the thing,'],
  ['Okay so here is the thing, we rename it. ', false, 'Okay so here is the thing, we rename it.'],
  ['Well, let me think, yes. ', true, 'Well, let me think, yes.'],
  ['Hi. Yes. That works fine. Next', false, 'Hi. Yes. That works fine.'],
  ['He said "that is all." Then', false, 'He said "that is all."'],
  ['<soft>This is quiet. Very</soft>', false, undefined],
  [`${words(10)}a, ${words(10)}b, ${words(20)}`, false, `${words(10)}a, ${words(10)}b,`],
  [words(40), false, undefined],
])('the first piece of %j', (text, acceptsClause, sentence) => {
  expect(takeCompleteSentence(text, acceptsClause)?.sentence).toBe(sentence);
});

test.each([
  ['Sure, I can help. Well, let me', 'Sure, I can help. ', 'Well, ', 'let me'],
  ['[slowly, and. calm', '', '', '[slowly, and. calm'],
  [`${words(38)}en`, '', words(38), 'en'],
  [`<soft>${words(38)}`, '', '', `<soft>${words(38)}`],
])('the live chunks of %j', (text, sentences, clauses, rest) => {
  expect(takeLiveChunks(text)).toEqual({ sentences, clauses, rest });
});
