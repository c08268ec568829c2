/*
 * Checks how tasks are split into groups, and which calendar days a range covers. Groups are
 * compared as ordered lists of keys and titles, so a wrong order fails as much as a wrong member.
 * Today is passed in as a date key, and the time zone is pinned where the local day matters.
 */
import { makeTask } from '@dev/cloud/meetings/cloudTasks';
import { expect, it, vi } from 'vitest';
import { groupTasks } from './groupTasks';
import { nextMonday } from './taskDates';
import { queryForRange } from './taskRanges';

/**
 * 'newer' stands before 'older' with the same due date, so only sorting can give the expected
 * order. 'theirs' is past due on March 5, yet belongs under waiting and not overdue.
 */
const tasks = [
  makeTask({ title: 'undated' }),
  makeTask({ title: 'theirs', dueDate: '2026-03-01', isMine: false }),
  makeTask({ title: 'april', dueDate: '2026-04-02' }),
  makeTask({ title: 'newer', dueDate: '2026-03-05', createdAt: '2026-02-02T00:00:00.000Z' }),
  makeTask({ title: 'older', dueDate: '2026-03-05', createdAt: '2026-02-01T00:00:00.000Z' }),
  makeTask({ title: 'late', dueDate: '2026-03-02' }),
  makeTask({ title: 'dismissed', dueDate: '2026-03-05', status: 'dismissed' }),
];

it.each([
  ['week', ['overdue: late', '2026-03-05: older,newer', '2026-04-02: april', 'undated: undated', 'waiting: theirs']],
  ['month', ['overdue: late', '2026-03-05: older,newer', '2026-04-02: april', 'waiting: theirs']],
  ['year', ['2026-03: late,older,newer', '2026-04: april', 'waiting: theirs']],
] as const)('groups the %s', (range, expected) => {
  const groups = groupTasks(range, tasks, '2026-03-05');
  expect(groups.map((group) => `${group.key}: ${group.tasks.map(({ title }) => title)}`)).toEqual(expected);
});

it('shows the 150 tasks finished last, by the local day on which they were', () => {
  vi.stubEnv('TZ', 'America/New_York');
  // Minute 0 is 22:00 on March 4 in New York, so local midnight falls on minute 120. The limit
  // drops minutes 0 to 49, which leaves 120 to 199 on the 5th and 50 to 119 on the 4th.
  const finished = Array.from({ length: 200 }, (_, minute) =>
    makeTask({
      title: `${minute}`,
      status: 'done',
      completedAt: new Date(Date.UTC(2026, 2, 5, 3, minute)).toISOString(),
    }),
  );
  const groups = groupTasks('done', finished, '2026-03-05');
  expect(groups.map((group) => [group.key, group.tasks[0]?.title, group.tasks.length])).toEqual([
    ['2026-03-05', '199', 80],
    ['2026-03-04', '119', 70],
  ]);
});

// November 1 lasts 25 hours in New York: 24 hours past its midnight is still the same date, so
// adding hours would miss the Monday.
it.each([
  ['a Monday before the clocks go forward', '2026-03-02', '2026-03-08', '2026-03-09', '2026-03-01'],
  ['the Sunday on which they go back', '2026-11-01', '2026-11-01', '2026-11-02', '2026-10-31'],
  ['the Monday after they went forward', '2026-03-09', '2026-03-15', '2026-03-16', '2026-03-08'],
])('counts calendar days on %s', (_, today, weekEnd, monday, yesterday) => {
  vi.stubEnv('TZ', 'America/New_York');
  expect(queryForRange('week', today)).toMatchObject({ from: today, to: weekEnd });
  expect(queryForRange('overdue', today).to).toBe(yesterday);
  expect(nextMonday(today)).toBe(monday);
});
