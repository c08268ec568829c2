/*
 * Checks the text block line by line for three cases: no Desk, an unused one and a busy one. A
 * last test cuts long titles and summaries where an emoji would be split.
 */
import { type DeskOverview, emptyDeskState } from '@common/desk/deskState';
import { sleepingComputer } from '@dev/cloud/desk/cloudDesk';
import { deskOverview, deskTask } from '@dev/testing/samples/deskRecords';
import { expect, it } from 'vitest';
import { formatDeskBlock } from './deskBlock';

/**
 * Starts from an available Desk and sample records, so each test names only the fields it is
 * about.
 */
const linesOf = (fields: Partial<DeskOverview>) =>
  formatDeskBlock({ ...emptyDeskState, isAvailable: true, overview: deskOverview(fields) }).split('\n');

it('says nothing without a Desk, and little of one that was never used', () => {
  expect(formatDeskBlock(emptyDeskState)).toBe('');
  expect(linesOf({})).toEqual([
    '<desk>',
    expect.stringMatching(/browser, asleep \(it wakes/),
    expect.stringMatching(/^signed in to no sites yet/),
    '</desk>',
  ]);
});

it('lists usable sites, open jobs and the last three results, but no watch check', () => {
  // b.example is being forgotten and must not be listed. Of the four finished jobs that are not
  // watch checks, the last one, 'too old', falls outside the limit of three.
  const lines = linesOf({
    desk: { ...sleepingComputer, isOnline: true },
    sites: ['a.example', 'b.example', 'c.example'].map((domain, index) => ({
      domain,
      signedInAt: '',
      isForgetting: index === 1,
    })),
    tasks: [
      deskTask('order beans\nthe usual', 'needs_you'),
      deskTask('check', 'working', { kind: 'watch' }),
      deskTask('book', 'queued'),
      deskTask('checked', 'done', { kind: 'watch' }),
      deskTask('bills', 'done', { summary: 'They come to 214.60 euros. More follows.' }),
      deskTask('books', 'failed'),
      deskTask('trains', 'done', { summary: 'the 08:39' }),
      deskTask('too old', 'done'),
    ],
  });
  expect(lines.slice(1, -1)).toEqual([
    expect.stringMatching(/browser, awake\.$/),
    expect.stringMatching(/^signed in as the user on: a.example, c.example\. jobs/),
    'on the desk now: "order beans" (waiting on them); "book" (queued).',
    'finished lately: "bills" → They come to 214.60 euros.; "books" → failed; "trains" → the 08:39.',
  ]);
});

it('leaves no half of an emoji at a cut, which would make the brain refuse every turn', () => {
  // The leading letter puts each two-unit emoji at an odd index, so a plain cut at 140 or 160
  // units would fall in the middle of one.
  const long = `a${'🍰'.repeat(100)}`;
  const block = linesOf({ tasks: [deskTask(long, 'done', { summary: long })] }).join('\n');
  // With the u flag, this matches only a surrogate without its partner, so whole emoji pass.
  expect(block).not.toMatch(/\p{Surrogate}/u);
});
