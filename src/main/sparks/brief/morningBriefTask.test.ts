/*
 * Builds whole briefing tasks from small inputs and reads the resulting text back with patterns.
 * The tests cover the numbered source checks and their starting time, which entries reach each
 * list, and how a task that is far too long gets shortened.
 */
import { hourMs } from '@common/durations';
import type { PlaceLoop } from '@common/places/place';
import { makeTask } from '@dev/cloud/meetings/cloudTasks';
import { listedPlace } from '@dev/testing/samples/listedPlace';
import { sparkBriefing } from '@dev/testing/samples/sparkBriefing';
import { expect, test } from 'vitest';
import { maximumTaskLength } from '../manager/newSpark';
import { buildMorningBriefTask, type MorningBriefInput } from './morningBriefTask';

const mondayMorning = new Date('2026-06-15T09:00').getTime();
const inHours = (hours: number) => new Date(mondayMorning + hours * hourMs).toISOString();

/**
 * Created 200 hours back by default, which is before the catch-up starts, so a waiting loop is not
 * marked as new unless a test says so.
 */
function loop(kind: PlaceLoop['kind'], text: string, fields: Partial<PlaceLoop> = {}): PlaceLoop {
  return { id: text, kind, text, dueAt: null, status: 'open', createdAt: inHours(-200), ...fields };
}

function taskFor(input: Partial<MorningBriefInput>): string {
  const nothing = { lastBriefAt: null, sparks: [], tasks: [], places: [], accountsOf: () => [] };
  return buildMorningBriefTask({ ...nothing, sourceIds: ['gmail'], now: mondayMorning, ...input });
}

/**
 * Uses the default locale, as the task does, so the expected weekday matches on any machine. Noon
 * keeps the date from shifting.
 */
const weekdayOf = (day: string) => new Date(`${day}T12:00`).toLocaleString(undefined, { weekday: 'long' });

test('only connected apps are checked, since the last brief or the end of the last working day', () => {
  const checks = (input: Partial<MorningBriefInput>) => taskFor(input).match(/^\d\. [^:]+/gm);
  // The order is that of the source groups, not of the ids passed in, and Outlook appears twice
  // because it has both meetings and mail.
  expect(checks({ sourceIds: ['outlook', 'gmail', 'github'] })).toEqual([
    '1. Outlook',
    '2. Gmail and Outlook',
    '3. GitHub',
  ]);
  // 97 hours is past the four-day limit of 96, so the start falls back to Friday at 17:00. At 95
  // hours the last brief itself counts, which was Thursday at 10:00.
  expect(taskFor({ lastBriefAt: mondayMorning - 97 * hourMs })).toContain(`mail since ${weekdayOf('2026-06-12')}`);
  expect(taskFor({ lastBriefAt: mondayMorning - 95 * hourMs })).toContain(`mail since ${weekdayOf('2026-06-11')}`);
});

test('accounts, finished sparks, tasks and places are listed', () => {
  // 'check in' is less than a day away and stays, 'pack' at 25 hours drops out. The two midnight
  // dates are expected to act as whole days: 'pay' is due today, not overdue at 09:00, and 'leave'
  // is left out although its midnight is 15 hours off.
  const openLoops = [
    loop('waiting', 'old question'),
    loop('waiting', 'fare dropped', { createdAt: inHours(-1) }),
    loop('due', 'check in', { dueAt: inHours(23) }),
    loop('due', 'pack', { dueAt: inHours(25) }),
    loop('due', 'pay', { dueAt: new Date(2026, 5, 15).toISOString() }),
    loop('due', 'leave', { dueAt: new Date(2026, 5, 16).toISOString() }),
    loop('watch', 'weather'),
  ];
  const task = taskFor({
    accountsOf: () => [
      { id: 'ca_1', label: 'sam@work.test', role: 'work' },
      { id: 'ca_2', label: null, role: null },
    ],
    sparks: [mondayMorning - hourMs, 0].map((finishedAt) =>
      sparkBriefing('a_1', { status: 'done', finishedAt, summary: 'Three fit.' }),
    ),
    tasks: [
      makeTask({ title: 'Send the deck', dueDate: '2026-06-12', meetingTitle: 'Launch' }),
      makeTask({ title: 'Call Maya', dueDate: '2026-06-15' }),
    ],
    places: [
      listedPlace('Lisbon', { openLoops, next: 'book a taxi', nextDueAt: inHours(-1) }),
      listedPlace('Attic', { openLoops, isDark: true }),
    ],
  });
  // Cutting at the closing instructions keeps any bullets of theirs out of the comparison.
  expect(task.split('Then write brief.md')[0]?.match(/^- .*/gm)).toEqual([
    '- Gmail: sam@work.test (work), ca_2',
    '- Researcher (Find three quiet hotels): Three fit.',
    '- Send the deck (overdue, was due 2026-06-12), from Launch',
    '- Call Maya (due today)',
    '- Lisbon: old question',
    '- Lisbon: fare dropped (new since the last brief)',
    '- Lisbon: check in (due tomorrow)',
    '- Lisbon: pay (due today)',
    '- Lisbon: next, book a taxi (overdue)',
  ]);
});

test('a long task is shortened in its lists, and keeps every entry and its closing instructions', () => {
  // 2,970 characters. The capped lists hold 59 such texts, about 175,000 characters before
  // shortening.
  const long = 'many words '.repeat(270);
  const twenty = <Item>(item: Item) => Array.from({ length: 20 }, () => item);
  const task = taskFor({
    sourceIds: ['slack', 'google-calendar', 'outlook', 'gmail', 'whatsapp', 'linear', 'github'],
    sparks: twenty(sparkBriefing('a_1', { status: 'done', finishedAt: mondayMorning, summary: long })),
    tasks: twenty(makeTask({ title: long, meetingTitle: long })),
    places: twenty(listedPlace(long, { next: long, nextDueAt: inHours(-1) })),
  });
  expect(task.length).toBeLessThanOrEqual(maximumTaskLength);
  // These are the caps of the three lists, so the room came from shorter texts and no entry was
  // cut off the end.
  expect([/^- Researcher/gm, /\(due today\)/g, /\(overdue\)$/gm].map((entry) => task.match(entry)?.length)).toEqual([
    5, 15, 12,
  ]);
  expect(task).toMatch(/write brief\.md.*a quick "morning"\.$/s);
});
