/*
 * Tests the date helpers in a fixed zone and at a fixed moment, so that local times and the
 * current year don't depend on the machine.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  formatClock,
  formatLocalISODate,
  formatMomentTime,
  formatNowLine,
  formatShortDate,
  parseMemoryDate,
} from './dates';

beforeEach(() => {
  // Berlin is an hour ahead of UTC in early March, so March 5 begins there at 23:00Z on March 4.
  vi.stubEnv('TZ', 'Europe/Berlin');
  vi.setSystemTime('2026-03-05T14:07:00Z');
});
afterEach(() => vi.useRealTimers());

describe('parseMemoryDate', () => {
  it.each([
    [' 2026-03-05 ', false, '2026-03-04T23:00:00.000Z'],
    ['2026-03-05', true, '2026-03-05T22:59:59.999Z'],
    ['2026-03-05 14:30', true, '2026-03-05T13:30:00.000Z'],
    ['2026-03-05T14:30Z', false, '2026-03-05T14:30:00.000Z'],
  ])('reads "%s" (end of day: %s)', (text, endOfDay, expected) => {
    expect(parseMemoryDate(text, { endOfDay })).toBe(Date.parse(expected));
  });

  // February 30 fails the calendar check even with a time after it, while hour 25 fits the pattern
  // and fails only when parsed.
  it.each(['2026-02-30', '2026-02-30T10:00', '2026-13-01', '2026-3-5', '2026-03-05T25:00', 'March 5'])(
    'refuses "%s"',
    (text) => {
      expect(parseMemoryDate(text)).toBeNull();
    },
  );
});

describe('written dates', () => {
  it('are local, and name the year only when it is another', () => {
    // Half past midnight on March 6 in Berlin, so a UTC date would be a day early.
    const lastYear = Date.parse('2025-03-05T23:30:00Z');
    expect(formatShortDate(Date.now())).toBe('Mar 5');
    expect(formatShortDate(lastYear)).toBe('Mar 6, 2025');
    expect(formatMomentTime(Date.now())).toBe('Thu, Mar 5, 3:07 PM');
    expect(formatMomentTime(lastYear)).toBe('Thu, Mar 6, 2025, 12:30 AM');
    expect(formatLocalISODate(lastYear)).toBe('2025-03-06');
    expect(formatNowLine()).toBe('now: Thursday, March 5, 2026 at 3:07 PM (Europe/Berlin)');
  });

  it.each([
    [-4, '00:00'],
    [3599.9, '59:59'],
    [3847, '1:04:07'],
  ])('show %d seconds as %s', (seconds, clock) => {
    // 3599.9 is rounded down and stays below the hour; 3847 is 3600 + 4 × 60 + 7.
    expect(formatClock(seconds)).toBe(clock);
  });
});
