/*
 * Drives the shared integration manager against a fake cloud and checks the state and the usable
 * tools it shows afterwards. Each test first sets up the fake through appsUnderTest, then scripts
 * answers or failures by route, and only then acts. Where the moment matters, a test waits for a
 * request to arrive or holds back an answer, so that a cancel, a second connect or a sign-out
 * lands in the middle of the work.
 */
import { minuteMs } from '@common/durations';
import { appsUnderTest } from '@dev/testing/underTest/appsUnderTest';
import { getSetting } from '@main/shell/settingsStore';
import { expect, onTestFinished, test, vi } from 'vitest';
import { integrationManager } from './integrationManager';

// Waits shrink to one millisecond so that polling runs fast. The signal is still handed on, so an
// abort can end a wait as usual, and the rest of the module stays real.
vi.mock(import('@main/shell/timing'), async (importOriginal) => {
  const timing = await importOriginal();
  return { ...timing, sleep: (_durationMs, signal) => timing.sleep(1, signal) };
});

const statusRoute = 'GET /integrations/connections/*';
const gmail = () => integrationManager.state.statuses.gmail;
const slugs = () => integrationManager.usableTools.map(({ slug }) => slug);

test('a connect opens the browser, and outlasts a failed check', async () => {
  const { cloud, apps } = await appsUnderTest();
  // Nothing is connected yet, and a reload asks for the tool list only when at least one app is.
  expect(cloud.traffic.received('GET /integrations/tools')).toEqual([]);
  apps.connectsAfterMs = 0;
  // Only the first status check fails. The connect has to go on asking to reach the success
  // expected below.
  cloud.traffic.fail(statusRoute, 503, { times: 1 });

  const connecting = integrationManager.connect('gmail');
  // `connect` sets this before its first await, so it can be seen without waiting.
  expect(gmail().isConnecting).toBe(true);
  await connecting;

  expect(cloud.fake.links.openExternal).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^https:/));
  expect(gmail()).toMatchObject({
    isConnecting: false,
    isConnected: true,
    accountLabel: 'sam@example.com',
    error: null,
  });
  expect(slugs()).toContain('GMAIL_SEND_EMAIL');
});

// The first row goes wrong at the start, with an address that must not be opened in the browser.
// The other two get as far as the status check and end on its answer.
test.each([
  [
    'POST /integrations/gmail/connect',
    { redirectUrl: 'file:///x', connectedAccountId: 'a' },
    'Pavu Cloud sent an unexpected sign-in address.',
  ],
  [statusRoute, { status: 'failed' }, "Gmail wasn't connected. Try again."],
  [statusRoute, { status: 'expired' }, 'Connecting timed out. Try again.'],
] as const)('%s answering %j ends the connect with a problem', async (route, answer, error) => {
  const { cloud } = await appsUnderTest();
  cloud.traffic.answer(route, answer);
  await integrationManager.connect('gmail');
  expect(gmail()).toMatchObject({ isConnecting: false, isConnected: false, error });
});

test('a cloud that is out of reach is told in words', async () => {
  const { cloud } = await appsUnderTest();
  cloud.traffic.cutOff('POST /integrations/gmail/connect');
  await integrationManager.connect('gmail');
  expect(gmail().error).toBe("Couldn't reach Pavu Cloud.");
});

test('a sign-in that nobody finishes is given up after ten minutes', async () => {
  const { cloud, apps } = await appsUnderTest();
  // With null the sign-in never completes, so only the clock can end the wait.
  apps.connectsAfterMs = null;
  const connecting = integrationManager.connect('gmail');
  await cloud.traffic.waitForRequest(statusRoute);

  // Registered before the clock is changed, so real time comes back even when an expectation
  // fails.
  onTestFinished(() => void vi.useRealTimers());
  // The jump comes after the first status request, when the wait has already begun. Moved earlier,
  // it could shift the start along with the deadline.
  vi.setSystemTime(Date.now() + 10 * minuteMs);
  await connecting;
  expect(gmail().error).toBe('Connecting timed out. Try again.');
});

test('a later connect or a cancel ends the wait quietly', async () => {
  const { cloud } = await appsUnderTest();
  const first = integrationManager.connect('gmail');
  // The first connect must already be asking for its status, so that the second one interrupts a
  // wait and not a connect that has barely begun.
  await cloud.traffic.waitForRequest(statusRoute);
  const second = integrationManager.connect('slack');
  await first;
  expect(integrationManager.state.statuses).toMatchObject({
    gmail: { isConnecting: false, error: null },
    slack: { isConnecting: true },
  });

  integrationManager.cancelConnect();
  await second;
  expect(integrationManager.state.statuses.slack).toMatchObject({ isConnecting: false, error: null });
});

test('an account goes with its role, the last one with the tools, and none when the cloud refuses', async () => {
  const {
    cloud,
    accountIds: [work = '', home],
  } = await appsUnderTest(['gmail', 'a@work'], ['gmail', 'a@home']);
  integrationManager.setAccountRole(work, 'work');
  // One failure only: the first removal is refused, and the same call succeeds further down.
  cloud.traffic.fail('DELETE *', 503, { message: 'Back soon', times: 1 });

  await integrationManager.disconnect('gmail', work);
  expect(gmail()).toMatchObject({
    error: "Couldn't disconnect: Back soon",
    accounts: [{ role: 'work' }, { role: null }],
  });
  // As a path segment ".." would point at another address. The count stays at one, the refused
  // removal above, so no request went out for it.
  await integrationManager.disconnect('gmail', '..');
  expect(cloud.traffic.received('DELETE *')).toHaveLength(1);

  // With the first account gone the label moves on to the next one, and the stored role goes too.
  await integrationManager.disconnect('gmail', work);
  expect(gmail()).toMatchObject({ error: null, accountLabel: 'a@home' });
  expect(getSetting('integrationAccountRoles')).toEqual({});

  await integrationManager.disconnect('gmail', home);
  expect([gmail().isConnected, slugs()]).toEqual([false, []]);
});

test('a reload under way at sign-out brings nothing back', async () => {
  const { cloud } = await appsUnderTest(['gmail', 'a@home']);
  // The held answer stops the reload after it has read the connections and before it stores
  // anything.
  const release = cloud.traffic.hold('GET /integrations/tools');
  const reloading = integrationManager.refresh();
  // The second request is the one of this reload, as the setup has already caused the first.
  await cloud.traffic.waitForRequest('GET /integrations/tools', 2);

  // The order matters: the sign-out comes while the answer is held, so what arrives after the
  // release must be dropped.
  integrationManager.reset();
  release();
  await reloading;
  expect(gmail()).toMatchObject({ isAvailable: false, accounts: [] });
});

test('older answers are read, and tools that a brain would refuse are left out', async () => {
  const { cloud } = await appsUnderTest();
  const tool = (slug: string, integrationId = 'slack') => ({ slug, integrationId, name: 'x', inputSchema: {} });
  // Gmail comes in the older form, with a single account in place of a list. Slack names no
  // account and still counts as usable, while zoom fails on its status.
  cloud.traffic.answer('GET /integrations', {
    items: [
      { id: 'gmail', status: 'connected', connectedAccountId: 'old', accountLabel: 'a@home' },
      { id: 'slack', status: 'connected' },
      { id: 'zoom', status: 'pending' },
      { id: 'fax', status: 'connected' },
    ],
  });
  // "SLACK NO" holds a space, which the slug pattern refuses. The fax and zoom tools belong to
  // apps that aren't usable.
  cloud.traffic.answer('GET /integrations/tools', {
    tools: [tool('SLACK_OK'), tool('SLACK NO'), tool('FAX_SEND', 'fax'), tool('ZOOM_LIST', 'zoom')],
  });

  await integrationManager.refresh();
  expect(gmail().accounts).toEqual([{ id: 'old', label: 'a@home', role: null }]);
  expect([integrationManager.usableIntegrationIds, slugs()]).toEqual([['gmail', 'slack'], ['SLACK_OK']]);
});
