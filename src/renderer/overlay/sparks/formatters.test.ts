/*
 * Checks the formatters at the values where their wording or unit changes.
 */
import { dayMs } from '@common/durations';
import { expect, test } from 'vitest';
import { formatAgo, formatBytes, formatDuration, formatSummaryUnits } from './formatters';

/**
 * A fixed local noon, so the results do not depend on the day of the run.
 */
const now = new Date(2026, 2, 13, 12).getTime();

// Rounding comes after the unit is chosen: 3599 seconds is still under an hour, yet rounds to 60
// minutes.
test.each([
  [-1, 'just now'],
  [44.9, 'just now'],
  [45, '1m ago'],
  [3599, '60m ago'],
  [3600, '1h ago'],
  [5400, '2h ago'],
  [86_399, '24h ago'],
])('%d seconds back is "%s"', (seconds, text) => {
  expect(formatAgo(now - seconds * 1000, now)).toBe(text);
});

test('older moments are a weekday, then a date, and neither is "ago"', () => {
  expect(formatAgo(now - 5 * dayMs, now)).toBe(new Date(2026, 2, 8).toLocaleDateString([], { weekday: 'short' }));
  expect(formatAgo(now - 7 * dayMs, now)).toMatch(/\b6\b(?!.*ago)/);
});

test('durations, sizes and costs change their unit at the right place', () => {
  // Here rounding comes first: 59,500 ms becomes 60 seconds and so a full minute.
  expect([499, 59_500, 185_000, 3_599_500, dayMs].map(formatDuration)).toEqual([
    '0s',
    '1m 0s',
    '3m 5s',
    '1h 0m',
    '24h 0m',
  ]);
  expect([999, 1000, 1_000_000, 1_060_000].map(formatBytes)).toEqual(['999 B', '1 KB', '1.0 MB', '1.1 MB']);
  // 3000 units make $0.009, which is under a cent and gets three decimals; 3334 make $0.010002 and
  // get two.
  expect([0, 3000, 3334].map((units) => formatSummaryUnits({ units }))).toEqual(['≈ $0.000', '≈ $0.009', '≈ $0.01']);
});
