/*
 * Checks how the text of a calendar answer becomes call events. The table of cases runs findEvents
 * and toCallEvent on a JSON answer against a fixed window. The last test goes the whole way: it
 * signs in to the fake cloud, gives it two calendar accounts, and watches what connectedCalendar
 * asks of integrationManager.
 */
import { hourMs, minuteMs } from '@common/durations';
import { addAppAccount, connectedApps } from '@dev/cloud/integrations/connectedApps';
import { until } from '@dev/testing/eventually';
import { signedInCloud } from '@dev/testing/signedInCloud';
import { integrationManager } from '@main/integrations/integrationManager';
import { expect, onTestFinished, test, vi } from 'vitest';
import { findEvents, toCallEvent } from './calendarEvents';
import { connectedCalendar } from './connectedCalendar';

const noon = '2026-03-05T12:00:00.000Z';
/**
 * From 11:00 to 13:00 UTC, so the case at 14:00 lies outside.
 */
const window = { from: Date.parse(noon) - hourMs, to: Date.parse(noon) + hourMs };
const meetLink = 'https://meet.google.com/abc-defg-hij';
const zoomLink = 'https://acme.zoom.us/j/81?pwd=x';

/**
 * An event that is no call gives null, and the empty list in its place makes flatMap drop it.
 */
const callsIn = (text: string) => findEvents(text).flatMap((event) => toCallEvent(event, window) ?? []);

test.each([
  [
    'a conference entry point',
    { start: noon, conferenceData: { entryPoints: [{ uri: 'tel:1' }, { uri: meetLink }] }, summary: ' ' },
    [{ title: 'your call', link: meetLink }],
  ],
  [
    'a link inside a formatted body, and a bare UTC time',
    {
      subject: 'Demo',
      start: { dateTime: '2026-03-05T12:00:00.0000000', timeZone: 'UTC' },
      body: { content: `<a href="${zoomLink}">Join</a>` },
      attendees: [{ emailAddress: { name: 'Maya' } }, { email: 'sam@example.com' }, {}],
    },
    [{ title: 'Demo', startsAt: noon, link: zoomLink, attendees: ['Maya', 'sam@example.com'] }],
  ],
  ['a look-alike link', { start: noon, location: 'https://zoom.us.example.com/j/81' }, []],
  ['an all-day event', { start: { date: '2026-03-05' }, hangoutLink: meetLink }, []],
  ['an event outside the window', { start: '2026-03-05T14:00:00Z', hangoutLink: meetLink }, []],
])('reads %s', (_name, event, calls) => {
  // Nine hours ahead of UTC: a bare 12:00 read as local time would be 03:00 UTC, outside the
  // window, and the Outlook case would come back empty.
  vi.stubEnv('TZ', 'Asia/Tokyo');
  const answer = JSON.stringify({ data: { response: { items: [event] } } });
  expect(callsIn(answer)).toMatchObject(calls);
  // Without its last brace the answer is no longer JSON, which must give no events and not throw.
  expect(callsIn(answer.slice(0, -1))).toEqual([]);
});

test('reads every account of the connected calendar, and lists a shared event once', async () => {
  const cloud = await signedInCloud();
  const apps = cloud.stateOf(connectedApps);
  const timeIn = (minutes: number) => ({ dateTime: new Date(Date.now() + minutes * minuteMs).toISOString() });
  // The later event comes first, so that the expected order can only come from sorting.
  apps.events = [90, 5].map((minutes) => ({
    id: `ev_${minutes}`,
    summary: `In ${minutes}`,
    start: timeIn(minutes),
    end: timeIn(minutes + 30),
    hangoutLink: meetLink,
  }));
  addAppAccount(apps, 'google-calendar', 'work@example.com');
  addAppAccount(apps, 'google-calendar', 'home@example.com');
  expect(connectedCalendar.isConnected()).toBe(false);
  // The manager is shared by the whole module, so what this test connects has to be undone.
  onTestFinished(() => integrationManager.reset());
  integrationManager.setAvailableIntegrations(['google-calendar']);
  await until(connectedCalendar.isConnected);

  const execute = vi.spyOn(integrationManager, 'execute');
  expect(await connectedCalendar.listUpcomingCallEvents()).toMatchObject([{ title: 'In 5' }, { title: 'In 90' }]);
  // Each account is asked once, in order. The account travels beside the input, and the arguments
  // that this tool's schema does not name, such as the order and the maximum, are left out.
  expect(execute.mock.calls.map(([, input, , accountId]) => [Object.keys(input), accountId])).toEqual(
    apps.accounts.map(({ id }) => [['timeMin', 'timeMax', 'singleEvents'], id]),
  );
});
