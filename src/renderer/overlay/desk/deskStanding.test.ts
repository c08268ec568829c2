/*
 * Checks how an overview of the Desk becomes a mood, a status line, a pile of tasks and the
 * content of the monitor, and which addresses count as a site. Most cases come from `standingOf`,
 * which lays a few changes over a desk that is awake and online.
 */
import type { DeskComputer } from '@common/desk/deskState';
import { deskOverview, deskTask } from '@dev/testing/samples/deskRecords';
import { expect, it } from 'vitest';
import { siteOfUrl } from './addresses';
import { deskStandingOf, statusLineOf } from './deskStanding';
import { monitorContentOf } from './scene/monitorContent';

const approval = {
  id: 'a',
  taskId: 't',
  title: '?',
  summary: null,
  kind: 'action',
  hasScreenshot: false,
  allowedDecisions: [],
  facts: {},
};
const finishedAt = '2026-03-01T10:00:00Z';

/**
 * Each status doubles as the id of its task, so the expectations can name tasks by status. All
 * tasks get the same finish time, even those still open.
 */
function standingOf(computer: Partial<DeskComputer>, statuses: string[], approvals: (typeof approval)[] = []) {
  const desk: DeskComputer = {
    status: 'awake',
    isOnline: true,
    screenAt: null,
    screenUrl: null,
    screenMode: 'browser',
    terminal: [],
    activity: null,
  };
  const tasks = statuses.map((status) => deskTask(status, status, { finishedAt }));
  return deskStandingOf(deskOverview({ desk: { ...desk, ...computer }, tasks, approvals }), null);
}

// The rows pin down which rule wins. In the second, the approval does not count because the desk
// is offline, and the queued job does not wake it because `needs_you` is already the current task,
// so it is asleep.
it.each([
  ['waiting', standingOf({}, ['needs_you'], [approval])],
  ['asleep', standingOf({ isOnline: false }, ['needs_you', 'queued'], [approval])],
  ['working', standingOf({}, ['queued', 'started'])],
  ['waking', standingOf({}, ['queued'])],
  ['waking', standingOf({ isOnline: false, status: 'provisioning' }, [])],
  ['idle', standingOf({}, ['done', 'failed'])],
])('finds the mood %s (%#)', (mood, standing) => {
  expect(standing.mood).toBe(mood);
});

it('wakes for a first job before the overview lists it', () => {
  const standing = deskStandingOf(null, deskTask('first', 'queued'));
  expect(standing).toMatchObject({ mood: 'waking', onDesk: [{ id: 'first' }] });
  expect(statusLineOf(standing)).toMatch(/^Your first task sets it up/);
});

// `started` comes before `working` because the two share one group, and a group keeps the order of
// the overview.
it('puts what needs the user on top of the pile', () => {
  const { onDesk, finished } = standingOf({}, ['queued', 'started', 'cancelled', 'needs_you', 'working']);
  expect(onDesk.map(({ id }) => id)).toEqual(['needs_you', 'started', 'working', 'queued']);
  expect(finished.map(({ id }) => id)).toEqual(['cancelled']);
});

// The last value is the number of seconds since `finishedAt`. The same finished task still shows
// its picture at 10 and has given way to rest at 30, while a working task keeps the picture at 99.
// Being offline wins over a terminal that has lines.
it.each([
  ['picture', standingOf({}, ['done']), 10],
  ['rest', standingOf({}, ['done']), 30],
  ['rest', standingOf({}, []), 10],
  ['editor', standingOf({ screenMode: 'editor', terminal: ['a.md'] }, ['done']), 10],
  ['picture', standingOf({ screenMode: 'terminal' }, ['working']), 99],
  ['off', standingOf({ screenMode: 'terminal', terminal: ['$ ls'], isOnline: false }, ['done']), 10],
])('shows the %s screen (%#)', (content, standing, secondsSinceFinish) => {
  expect(monitorContentOf(standing, true, Date.parse(finishedAt) + secondsSinceFinish * 1000)).toBe(content);
});

it('offers to take over only a site with a name', () => {
  const addresses = ['https://www.shop.example/cart', 'http://10.0.0.1/', 'http://intranet/', 'about:blank', '', null];
  expect(addresses.map(siteOfUrl)).toEqual(['shop.example', null, null, null, null, null]);
});
