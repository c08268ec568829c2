import { listedPlace } from '@dev/testing/samples/listedPlace';
import { expect, test } from 'vitest';
import { dayMs, hourMs, minuteMs } from '../durations';
import type { Place } from './place';
import { ageLabel, placeStatusLine } from './placeStatus';

const now = new Date(2026, 5, 15, 9, 35).getTime();
const at = (offsetMs: number) => new Date(now + offsetMs).toISOString();

test.each<[Partial<Place>, string]>([
  [{ isWaitingOnYou: true, warmth: 1, soonestDueAt: at(-dayMs) }, 'waiting on you'],
  [{ warmth: 1, soonestDueAt: at(-minuteMs) }, 'overdue'],
  [{ warmth: 1, soonestDueAt: at(hourMs) }, 'due today'],
  [{ warmth: 1, soonestDueAt: at(23 * hourMs) }, 'due tomorrow'],
  [{ warmth: 1, soonestDueAt: at(30 * hourMs) }, 'due tomorrow'],
  [{ warmth: 1, soonestDueAt: at(2.1 * dayMs) }, 'due in 2 days'],
  [{ warmth: 1, soonestDueAt: new Date(2026, 5, 18, 23, 59, 59, 999).toISOString() }, 'due in 3 days'],
  [{ warmth: 1, soonestDueAt: new Date(2026, 5, 14).toISOString() }, 'overdue'],
  [{ warmth: 1, soonestDueAt: new Date(2026, 5, 15).toISOString() }, 'due today'],
  [{ warmth: 1, soonestDueAt: new Date(2026, 5, 16).toISOString() }, 'due tomorrow'],
  [{ warmth: 1, soonestDueAt: '2026-06-15' }, 'due today'],
  [{ warmth: 0, soonestDueAt: at(dayMs) }, 'today'],
  [{ lastTouchedAt: at(-13.9 * dayMs) }, '13 days ago'],
  [{ lastTouchedAt: at(-59 * dayMs) }, '8 weeks ago'],
  [{ lastTouchedAt: at(-60 * dayMs) }, '2 months ago'],
  [{ lastTouchedAt: 'some time' }, 'over a year ago'],
])('the status of %o is "%s"', (fields, line) => {
  expect(placeStatusLine(listedPlace('Garden', { lastTouchedAt: at(0), ...fields }), now)).toBe(line);
});

test('an age follows the calendar day, not the last 24 hours', () => {
  const ages = [at(-30 * minuteMs), at(-10 * hourMs), at(-3 * dayMs), null].map((time) => ageLabel(time, now));
  expect(ages).toEqual([expect.stringMatching(/^today 09.05$/), 'yesterday', '3 days ago', '']);
});
