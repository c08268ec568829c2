/*
 * Checks how spoken references find a spark, against four samples with a fixed clock. The table
 * covers ids, topic words and ways to say "the latest"; the last test covers references that fit
 * nothing.
 */
import { hourMs } from '@common/durations';
import { sparkBriefing } from '@dev/testing/samples/sparkBriefing';
import { expect, test } from 'vitest';
import { resolveSpark, type SparkPreference } from './resolveSpark';

const now = 20 * hourMs;
const asking = sparkBriefing('a_111111111111', { status: 'needs_you', title: 'Lisbon flights', updatedAt: now });
/**
 * The task mentions Lisbon but the title does not. For "lisbon" the other spark's title must win
 * with 2 points against 1, although "live" prefers this one.
 */
const working = sparkBriefing('a_222222222222', {
  title: 'Pricing pages',
  task: 'also for lisbon',
  updatedAt: now - 1,
});
const done = sparkBriefing('a_abcdef123456', { status: 'done', role: 'Tax helper', title: 'New rules' });
const longStopped = sparkBriefing('a_444444444444', {
  status: 'stopped',
  title: 'Garden',
  updatedAt: now - 13 * hourMs,
});
const sparks = [asking, working, done, longStopped];

// "the new one" must mean the latest even though a title holds the word "New", and "cdef12" is
// just long enough to count as part of an id.
test.each<[string | undefined, SparkPreference, typeof asking]>([
  ['latest', 'live', working],
  ['latest', 'needs-you', asking],
  [undefined, 'finished', done],
  ['stop that spark please!', 'live', working],
  ['the new one', 'any', asking],
  ['abcdef123456', 'live', done],
  ['cdef12', 'live', done],
  ['pric', 'any', working],
  ['pricingpage', 'any', working],
  ['the tax one', 'live', done],
  ['lisbon', 'live', asking],
])('"%s", preferring %s', (reference, preference, spark) => {
  expect(resolveSpark(reference, sparks, preference, now)).toEqual({ spark });
});

test('what fits nothing is a problem that lists the sparks, without those stopped long ago', () => {
  // "pri" is one letter short of a usable prefix, and the garden spark was stopped 13 hours ago,
  // past the limit of 12.
  for (const reference of ['pri', 'garden']) {
    expect(resolveSpark(reference, [working, longStopped], 'any', now)).toEqual({
      problem: `No spark matches "${reference}". The sparks are: the researcher on "Pricing pages" (${working.id}, working).`,
    });
  }
  expect(resolveSpark('latest', [longStopped], 'any', now)).toEqual({ problem: 'There are no sparks yet.' });
});
