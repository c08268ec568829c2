/*
 * Tests day labels, time ranges and durations against dates built in local time, so the results
 * hold in any zone.
 */
import { expect, test } from 'vitest';
import { dayLabel, formatMeetingDuration, formatTimeRange } from './dayLabels';

/**
 * So late that tomorrow is half an hour away, which shows that calendar days are counted, not
 * hours.
 */
const thursday = new Date(2026, 2, 12, 23, 30).getTime();

test.each([
  ['2026-03-12', 'Today'],
  ['2026-03-11', 'Yesterday'],
  ['2026-03-13', 'Tomorrow'],
  ['2026-03-06', 'Friday'],
  ['2026-03-05', 'Thu, Mar 5'],
  ['2025-03-05', 'Wed, Mar 5, 2025'],
])('%s is called %s', (dateKey, label) => {
  expect(dayLabel(dateKey, thursday)).toBe(label);
});

test('a range within one half of the day names it once', () => {
  const at = (hour: number, minute: number) => new Date(2026, 2, 12, hour, minute).getTime();
  expect(formatTimeRange(at(9, 5), at(9, 40))).toMatch(/^9:05 – 9:40\sAM$/);
  expect(formatTimeRange(at(11, 30), at(12, 15))).toMatch(/^11:30\sAM – 12:15\sPM$/);
});

test('durations are rounded to their largest units', () => {
  // 3599 seconds round to 60 minutes and so become "1h".
  expect([-3, 59.6, 90, 3599, 5400].map(formatMeetingDuration)).toEqual(['0s', '60s', '2m', '1h', '1h 30m']);
});
