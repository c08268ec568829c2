/*
 * Runs a whole companion against a fake cloud and brain to check when sparks start, what the brain
 * hears about them and what stops them. Most tests send a spark that never finishes, wait for the
 * expected statuses, then change the account or the cloud config and wait again. The last two
 * cover the daily brief and a request from the phone.
 */
import { fault } from '@dev/cloud/brain/replyParts';
import { eventually } from '@dev/testing/eventually';
import { signIn } from '@dev/testing/signedInCloud';
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { accountService } from '@main/shell/cloud/accountService';
import { remoteConfigService } from '@main/shell/cloud/remoteConfigService';
import { getSetting } from '@main/shell/settingsStore';
import { expect, onTestFinished, test, vi } from 'vitest';
import { takePhoneRequest } from './phoneRequest';
import { sparkHandOffs } from './sparkHandOffs';

/**
 * Calls the same hand-off that the brain's tools use, so the replies checked here are the texts
 * the brain would read. Statuses are compared as a whole list, so a missing or surplus spark fails
 * a wait just as a wrong status does.
 */
async function setUp() {
  const underTest = await companionUnderTest();
  const { companion, brain } = underTest;
  // The stalled answer keeps each spark at 'working' until something stops it. With a real answer
  // it could finish first, and 'stopped' would prove nothing.
  brain.answer(({ purpose }) => purpose === 'agent', fault.stall());
  const send = (title: string) =>
    sparkHandOffs(companion).startBackgroundAgent({ role: 'Scout', title, task: title, useScreenContext: false });
  const statuses = () => companion.getState().agents.summaries.map(({ status }) => status);
  const untilStatuses = (...expected: string[]) => eventually(() => expect(statuses()).toEqual(expected));
  return { ...underTest, send, untilStatuses };
}

test('the brain is told of the other sparks that are out, and signing out stops them all', async () => {
  const { send, untilStatuses } = await setUp();
  // The lookahead at the end fails the match if the reply to the first spark mentions others that
  // are out.
  expect((await send('Lamps')).text).toMatch(/^A spark, your scout, is on "Lamps" \(a_.{12}\)\.(?!.*out too)/);
  expect((await send('Rugs')).text).toContain('1 other spark is out too: the scout on Lamps.');
  await untilStatuses('working', 'working');

  accountService.signOut();
  await untilStatuses('stopped', 'stopped');
  // Signed out, the call still passes the check that sparks are on and fails at the spawn, hence
  // the "no brain" text.
  expect(await send('Chairs')).toMatchObject({ isError: true, text: expect.stringContaining('no brain') });
});

test('a spark does not work on under an account that takes over without a sign-out', async () => {
  const { cloud, send, untilStatuses } = await setUp();
  await send('Lamps');
  await untilStatuses('working');
  // A second user signs in directly, so the stop has to come from the change of user and not from
  // a sign-out.
  await signIn(cloud, cloud.accounts.addUser('Somebody Else').id);
  await untilStatuses('stopped');
});

test('sparks stop when the cloud turns them off', async () => {
  const { companion, send, untilStatuses } = await setUp();
  await send('Lamps');
  await untilStatuses('working');
  await remoteConfigService.refresh();
  const config = remoteConfigService.config ?? expect.unreachable();
  // Just the one switch differs from the fetched config, so nothing else can explain the stop.
  companion.account.setCloudConfig({ ...config, agents: { ...config.agents, enabled: false } });
  await untilStatuses('stopped');
  // Here the refusal comes from the first check, before any spawn is tried.
  expect(await send('Rugs')).toMatchObject({ isError: true, text: expect.stringContaining('turned off') });
});

test("a brief without apps says what to connect, and does not count as the day's", async () => {
  const { companion } = await setUp();
  expect(await companion.morningBrief.startDailyBrief()).toMatchObject({
    isError: true,
    text: expect.stringContaining('connect Slack, a calendar or mail'),
  });
  expect(getSetting('lastMorningBriefDate')).toBeNull();
});

test('a request from the phone is given back when the user talks for a minute', async () => {
  const { companion, press, brain } = await setUp();
  await press();
  // Faked after the press, which still runs on real time. Other timer functions stay real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] });
  onTestFinished(() => void vi.useRealTimers());
  // Left unawaited on purpose: the promise settles once the fake clock moves, and that happens on
  // the next line.
  const isTaken = takePhoneRequest(companion, 'find a lamp');
  // Two seconds more than the minute in which the user keeps talking.
  await vi.advanceTimersByTimeAsync(62_000);
  expect(await isTaken).toBe(false);
  expect(brain.asked).toEqual([]);
});
