/*
 * Checks the sparks block line by line, its cut to the maximum length, and the rounding of
 * durations. The time is passed in as a fixed value, so the ages in the expected text don't depend
 * on the clock.
 */
import { hourMs, minuteMs } from '@common/durations';
import { sparkBriefing, sparkFile } from '@dev/testing/samples/sparkBriefing';
import { expect, test } from 'vitest';
import { spokenDuration } from './sparkPhrases';
import { formatSparksBlock } from './sparksBlock';

const now = 10 * hourMs;

test('the block says what works, what waits and what has just ended', () => {
  // Six files for one spark, of which the block is to name three, data.csv first.
  const files = ['run.log', '.cache/a.csv', 'old.md', 'data.csv', 'new.md', 'notes.txt'].map(sparkFile);
  // The line break in the step has to become a space, as each spark takes one line. 90 seconds
  // round to 2 minutes, and 12,400 units to 12k.
  const briefings = [
    sparkBriefing('a_1', { currentStep: 'Reading\nreviews', workingMs: 90_000, units: 12_400 }),
    sparkBriefing('a_2', {
      status: 'queued',
      currentStep: 'Looking',
      createdAt: now,
      units: 1.5e6,
      isUnitEstimate: true,
    }),
    sparkBriefing('a_3', { status: 'needs_you', question: 'Which city?' }),
    sparkBriefing('a_4', { status: 'done', finishedAt: now - minuteMs, summary: 'Three fit.', artifacts: files }),
    sparkBriefing('a_5', { status: 'stopped', updatedAt: now - hourMs, statusDetail: 'Pavu restarted' }),
    sparkBriefing('a_6', { status: 'done', finishedAt: now - 2 * hourMs }),
  ];
  expect(
    formatSparksBlock(briefings, now).replaceAll('researcher (find three quiet hotels)', 'NAME').split('\n'),
  ).toEqual([
    '<sparks>',
    'working on:',
    '- [a_1] NAME · now: reading reviews · 2 min in · 12k units',
    '- [a_2] NAME · now: getting started · 0s in · ≈1.5M units',
    'waiting on the user:',
    '- [a_3] NAME · asks: "Which city?"',
    'finished recently:',
    '- [a_4] NAME · done 1 min ago · user has NOT heard it yet · result: Three fit. · files: ~/spark/data.csv, ~/spark/new.md, ~/spark/old.md',
    '- [a_5] NAME · stopped 1 h ago (pavu restarted)',
    '</sparks>',
  ]);
  // The last spark finished two hours ago, outside the recent window, so no section has entries
  // and even the tags are left out.
  expect(formatSparksBlock(briefings.slice(-1), now)).toBe('');
});

test('a long block loses whole lines and keeps its closing tag', () => {
  // 500 characters, more than both a question and a summary may have, so each is shortened and
  // ends in "…".
  const words = 'word '.repeat(100);
  const briefings = (['needs_you', 'done'] as const).flatMap((status) =>
    Array.from({ length: 6 }, (_, index) =>
      sparkBriefing(`a_${index}`, { status, finishedAt: now, question: words, summary: words }),
    ),
  );
  const block = formatSparksBlock(briefings, now);
  expect(block.length).toBeLessThanOrEqual(1800);
  expect(block).toMatch(/finished recently:\n(?:.*…\n)*…\n<\/sparks>$/);
  // Each section takes five entries, so the sixth spark of either status is missing whatever the
  // cut does.
  expect(block).not.toContain('a_5');
});

test('a duration is rounded at each step', () => {
  const spoken = [-5, 59.4, 59.6, 89, 3599, 4000].map((seconds) => spokenDuration(seconds * 1000));
  expect(spoken).toEqual(['0s', '59s', '1 min', '1 min', '1 h', '1 h 7 min']);
});
