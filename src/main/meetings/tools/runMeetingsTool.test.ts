/*
 * Runs the meetings tools against a test cloud, checking both the text that a tool returns and the
 * requests that the cloud received. Each test gets its own setup from toolsUnderTest, which fixes
 * the time zone and the clock, so that the dates expected here hold on whatever day and machine
 * the tests run. The task list and the meetings can be filled directly, and the traffic can be cut
 * off to provoke a failure.
 */
import { makeTask } from '@dev/cloud/meetings/cloudTasks';
import { sampleMeetings } from '@dev/cloud/meetings/sampleMeetings';
import { meetingsUnderTest } from '@dev/testing/underTest/meetingsUnderTest';
import { afterEach, expect, it, vi } from 'vitest';
import type { MeetingsToolCall } from './runMeetingsTool';
import { runMeetingsTool } from './runMeetingsTool';

afterEach(() => void vi.useRealTimers());

/** The Saturday evening before New York's clocks go forward; in UTC it is Sunday already. */
async function toolsUnderTest() {
  vi.stubEnv('TZ', 'America/New_York');
  // The time has no offset and is read in the zone stubbed above, so the stub must come first.
  // 23:30 in New York is 04:30 UTC on March 8, which would show up any date taken from UTC.
  vi.setSystemTime(new Date('2026-03-07T23:30'));
  const test = await meetingsUnderTest();
  return { ...test, run: (call: MeetingsToolCall) => runMeetingsTool(test.manager, call) };
}

it('asks for each range in local calendar days', async () => {
  const { run, cloud } = await toolsUnderTest();
  const expected = [
    ['today', { to: '2026-03-07', includeUndated: 'false' }],
    ['tomorrow', { from: '2026-03-08', to: '2026-03-08', includeUndated: 'false' }],
    ['this_week', { to: '2026-03-07' }],
    ['this_month', { to: '2026-03-31' }],
    ['overdue', { to: '2026-03-06', includeUndated: 'false' }],
    ['all_open', {}],
    ['done_recently', { from: '2026-02-21', status: 'done' }],
  ] as const;
  for (const [range, query] of expected) {
    // The list is empty, so each range gives the short answer; the pattern lets no underscore from
    // the range's name through.
    expect((await run({ type: 'get_tasks', input: { range } })).text).toMatch(/^No tasks for [a-z ]+\.$/);
    // Each pass adds a request, so the last one belongs to this range. The spread comes last,
    // letting a range override the two defaults.
    expect(cloud.traffic.received('GET /tasks').at(-1)?.query).toEqual({
      status: 'open',
      includeUndated: 'true',
      ...query,
    });
  }
});

it('lists the user’s tasks apart from the others’, and reports a failure as one', async () => {
  const { run, list, cloud } = await toolsUnderTest();
  // This reminder has already fired, and the expected line for the task leaves it out.
  const fired = { remindAt: '2026-03-06T10:00:00.000Z', reminderFiredAt: '2026-03-06T10:00:00.000Z' };
  list.tasks = [
    makeTask({ id: 'a', title: 'Pay', dueDate: '2026-03-06', ...fired }),
    makeTask({ id: 'b', title: 'Review', dueDate: '2026-03-08', isMine: false, meetingTitle: 'Standup' }),
  ];
  const call = { type: 'get_tasks', input: { range: 'all_open' } } as const;
  expect((await run(call)).text.split('\n\n')).toEqual([
    "The user's tasks (all open):\n[a] Pay (overdue since 2026-03-06)",
    'Waiting on others:\n[b] Review (due tomorrow, waiting on someone, from Standup)',
    'Say them briefly, most urgent first; never read ids aloud.',
  ]);
  cloud.traffic.cutOff('GET /tasks');
  expect(await run(call)).toEqual({ text: "Couldn't reach Pavu Cloud.", isError: true });
});

it('reads a reminder as local time, and makes the task due on that day', async () => {
  const { run, list } = await toolsUnderTest();
  const { text } = await run({ type: 'add_task', input: { title: 'Call Sam', remind_at: '2026-03-08T21:15' } });
  // The clocks went forward that morning, so 21:15 is four hours behind UTC and falls on March 9
  // there. The due date must still be the local March 8.
  expect(list.tasks).toMatchObject([{ dueDate: '2026-03-08', remindAt: '2026-03-09T01:15:00.000Z', source: 'voice' }]);
  expect(text).toMatch(
    /^Added: \[t_\w+\] Call Sam \(due tomorrow, reminder at .+\)\. Pavu will remind them at .+15.*\.$/,
  );
});

it('changes only what is given, and nothing when the reminder time does not parse', async () => {
  const { run, list, cloud } = await toolsUnderTest();
  list.tasks = [makeTask({ id: 'a', title: 'Pay', dueDate: '2026-03-09', remindAt: '2026-03-09T10:00:00.000Z' })];
  // The last one has the right shape but names a day that does not exist.
  for (const time of ['after lunch', 'at 5', '2026-02-30T10:00']) {
    expect((await run({ type: 'update_task', input: { task_id: 'a', remind_at: time } })).isError).toBe(true);
    expect((await run({ type: 'add_task', input: { title: 'Eat', remind_at: time } })).isError).toBe(true);
  }
  await run({ type: 'update_task', input: { task_id: 'a', due_date: '2026-03-10T08:00' } });
  const { text } = await run({
    type: 'update_task',
    input: { task_id: 'a', due_date: null, remind_at: null, status: 'done' },
  });
  expect(text).toBe('Updated: [a] Pay (no date, done)');
  // The exact list also proves that the three refused updates sent nothing, and that the time was
  // cut from the due date.
  expect(cloud.traffic.received('PATCH /tasks/a').map(({ body }) => body)).toEqual([
    { dueDate: '2026-03-10' },
    { dueDate: null, remindAt: null, status: 'done' },
  ]);
  // The refused add_task calls left no task behind either.
  expect(list.tasks).toHaveLength(1);
});

it('quotes the meetings that mention something', async () => {
  const { run, meetings } = await toolsUnderTest();
  meetings.meetings = sampleMeetings();
  const search = async (query: string) => (await run({ type: 'search_meetings', input: { query } })).text;
  expect(await search('launch date')).toMatch(/^Launch planning \(.+\):\nThe launch date stays\.\n\n/);
  expect(await search('penguins')).toBe('Nothing in their meetings matches that.');
});
