/*
 * Checks how a watch report is read from a model's loosely formatted text.
 */
import { expect, it } from 'vitest';
import { parseWatchReport } from './watchReport';

// The first line with a label wins, and "yesterday" is no "yes", since the pattern needs the word
// to end there.
it.each([
  ['- **SEEN:** €162 return**\r\nhit：YES, at last\n> NOTE: n/a', { seen: '€162 return', hit: 'yes', note: null }],
  [
    'SEEN: first\nSEEN: second\nHIT: unclear, sold out?\n• _Note:_ soon',
    { seen: 'first', hit: 'unsure', note: 'soon' },
  ],
  ['**SEEN**: bold closes early\nHIT: yesterday', { seen: null, hit: null, note: null }],
  ['SEEN:\nHIT: no.\nNOTE: —', { seen: null, hit: 'no', note: null }],
  [null, { seen: null, hit: null, note: null }],
])('reads %j', (summary, report) => {
  expect(parseWatchReport(summary)).toEqual(report);
});
