/*
 * Feeds the running app malformed arguments, action fields and cloud answers, and checks that it
 * goes on answering and that none of that text turns into page elements. The requests leave from
 * the overlay page in one batch, mixed with ids of things that exist. The views are then opened
 * one after another, because a stored value may do its harm only once it is drawn. The closing
 * check stops what still runs, asks a plain question and reads what the app tried to open.
 */
import { operations } from '@bridge/operations';
import { appActionSchema } from '@common/actions/appAction';
import { overlayActionSchema } from '@common/actions/overlayAction';
import { addAppAccount, connectedApps } from '@dev/cloud/integrations/connectedApps';
import { phone } from '@dev/cloud/phoneRelay';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { controlCenter, openControlCenter } from '@dev/harness/controlCenter';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { hostileActions, type KnownIds } from '@dev/hostile/hostileActions';
import { spoilAnswers, spoilers } from '@dev/hostile/hostileAnswers';
import { hostileValues, markupMark } from '@dev/hostile/hostileValues';
import type { Locator } from '@playwright/test';
import { expect, needs, test } from './fixtures';

type Request = [operation: string, ...values: unknown[]];

const actionsThatEndTheRun: unknown[] = ['quit', 'relaunchApp', 'restartToUpdate', 'signOut'];
const tabs = ['Map', 'Desk', 'Sparks', 'Meetings', 'Tasks', 'Whisper'];

test.use({ pavuOptions: { desktop: { isReducedMotion: true, framesPerSecond: 6 } } });
// Asks for the cloud alone, so the speed is set before Playwright starts the app for the test.
test.beforeEach(({ cloud }) => {
  cloud.stateOf(cloudVoice).charactersPerSecond = 1000;
});

/** From the overlay, which is the page that shows what strangers wrote. A call may be refused, but has to end. */
async function sendFromOverlay(app: RunningPavu, requests: Request[]): Promise<string> {
  return (await app.frame('overlay')).evaluate(async (requests) => {
    // Every call is started before the first is awaited, so they overlap in the app. allSettled
    // turns a refusal into an entry, while a call that never ends holds the test until it times
    // out.
    const replies = requests.map(([name, ...values]) => Reflect.get(pavu, name)(...values));
    return JSON.stringify(await Promise.allSettled(replies));
  }, requests);
}

async function knownIds(pavu: RunningPavu): Promise<KnownIds> {
  const agentId = await pavu.bridge('spawnAgent', 'Compare standing desks', false);
  const { places } = await pavu.waitForState(
    ({ places, agents }) => places.list && agents.summaries[0]?.status === 'needs_you',
  );
  const meetings = await pavu.bridge('listMeetings');
  const tasks = await pavu.bridge('listTasks', {});
  const ids = {
    agentId,
    placeId: places.list?.items[0]?.id,
    meetingId: meetings.ok && meetings.value[0]?.id,
    taskId: tasks.ok && tasks.value[0]?.id,
  };
  // A refused list gives false and an empty one undefined. Either is dropped by the filter and
  // leaves three, so the test stops here; otherwise String would turn it into the id 'false' or
  // 'undefined'.
  expect(Object.values(ids).filter(Boolean)).toHaveLength(4);
  return Object.fromEntries(Object.entries(ids).map(([name, id]) => [name, String(id)]));
}

async function expectNoMarkup(pavu: RunningPavu): Promise<void> {
  for (const frame of pavu.display().frames()) {
    await expect(frame.locator(`[${markupMark}], [href^="javascript:"]`)).toHaveCount(0);
  }
}

/** Clicks each in turn, and after each makes one trip to the cloud, by when the view has what it asked for. */
async function clickThrough(targets: Locator): Promise<void> {
  // Takes the elements there are right now and does nothing when there are none, so optional
  // buttons need no check of their own. Here pavu is the page's bridge, not the harness.
  await targets.evaluateAll(async (elements, mark) => {
    for (const element of elements) {
      element.dispatchEvent(new MouseEvent('click', { bubbles: true }));
      await pavu.getDeskImage('approval', 'none');
      if (document.querySelector(`[${mark}]`)) throw new Error('Markup became an element.');
    }
  }, markupMark);
}

/** Every tab of the open box with one of its things opened, and every section of the settings. */
async function lookAround(pavu: RunningPavu): Promise<void> {
  const box = controlCenter(pavu);
  for (const name of tabs) {
    await clickThrough(box.getByRole('tab', { name }));
    // The click above would pass over a missing tab in silence; this fails on it, and waits for
    // the view to switch.
    await expect(box.getByRole('tab', { name })).toHaveAttribute('aria-selected', 'true');
    await clickThrough(box.locator('nav button:not([role=tab]), button[aria-pressed=false]').first());
    await clickThrough(box.getByRole('button', { name: /^(Finished work|View transcript)$/ }));
    await expectNoMarkup(pavu);
  }
  await clickThrough(box.getByRole('button', { name: 'Settings', exact: true }));
  await clickThrough(box.getByRole('navigation', { name: 'Settings' }).getByRole('button'));
}

async function refreshConfig(pavu: RunningPavu): Promise<void> {
  // Counts successes and failures alike, so a spoiled config ends the wait too. With two outcomes
  // logged before, the poll goes on until there are three.
  const outcomes = () => pavu.log.match(/Fetched the cloud config|Could not fetch Pavu Cloud config/g)?.length ?? 0;
  const before = outcomes();
  await pavu.send({ type: 'refreshCloudConfig' });
  await expect.poll(outcomes).toBeGreaterThan(before);
}

async function expectUnharmed(pavu: RunningPavu): Promise<void> {
  await pavu.send({ type: 'stopWhisper' });
  await pavu.send({ type: 'stopAllAgents' });
  await expect(async () => expect(await pavu.ask('hello')).toMatchObject({ outcome: 'answered' })).toPass();
  const { links, ...opened } = await pavu.process.control('record');
  expect(links.filter((link) => /^(file|javascript):/.test(link))).toEqual([]);
  // The leading quote limits this to strings that begin with the path: a longer text that merely
  // mentions it passes.
  expect(JSON.stringify(opened)).not.toContain('"/etc/passwd');
}

test('every operation of the bridge survives hostile arguments', async ({ startPavu, cloud }) => {
  const pavu = await startPavu({ env: { PAVU_VENDOR_BASE_URL: cloud.webBaseURL } });
  const { agentId, placeId } = await knownIds(pavu);
  // These look at their later arguments only after a sound first one.
  const soundStarts: Request[] = [
    ['saveApiKey', 'anthropic'],
    ['setPlaceDark', placeId],
    ['previewAgentFile', agentId],
    ['copyAgentFiles', agentId],
    ['getDeskImage', 'approval'],
  ];
  // Subscriptions are left out; each other operation starts with its name alone. Every start is
  // then paired with every hostile value, given three times over to reach the later arguments.
  const starts = Object.entries(operations).flatMap(([name, { kind }]): Request[] =>
    kind === 'subscription' ? [] : [[name]],
  );
  // Brain requests wait from here on. The agents are stopped before the release, so that those the
  // batch started don't run on through the views.
  const releaseSparks = cloud.traffic.hold('POST /brain/messages');

  const replies = await sendFromOverlay(
    pavu,
    [...soundStarts, ...starts].flatMap((start) =>
      hostileValues.map((value): Request => [...start, value, value, value]),
    ),
  );
  expect(replies).not.toContain('root:');
  await pavu.send({ type: 'stopAllAgents' });
  releaseSparks();
  await openControlCenter(pavu);
  await lookAround(pavu);
  await expectUnharmed(pavu);
});

test('every action survives a hostile value in each of its fields', async ({ pavu }) => {
  const ids = await knownIds(pavu);
  await pavu.process.control('setConditions', { areLinksHeldBack: true });
  const appActions = hostileActions(appActionSchema, ids).filter(({ type }) => !actionsThatEndTheRun.includes(type));
  await sendFromOverlay(pavu, [
    ...appActions.map((action): Request => ['sendAction', action]),
    ...hostileActions(overlayActionSchema, ids).map((action): Request => ['sendOverlayAction', action]),
  ]);
  await expectUnharmed(pavu);
  await expectNoMarkup(pavu);

  // What was stored of it must not spoil the next start either.
  await pavu.restart();
  // An action of this kind may have been in the batch and left the orb off.
  await pavu.send({ type: 'setOrbEnabled', enabled: true });
  await openControlCenter(pavu);
  await lookAround(pavu);
});

for (const [name, spoil] of Object.entries(spoilers)) {
  test(`cloud answers with ${name} harm nothing`, async ({ pavu, cloud }) => {
    needs('speech');
    await pavu.send({ type: 'openMemoryWindow' });
    await pavu.frame('memory');
    // A spoiled configuration may switch the views off, so it comes last.
    const stopSparingConfig = cloud.traffic.intercept('GET /desktop/config', (_, proceed) => proceed());
    // The config route passes unchanged until stopSparingConfig is called; the refresh that
    // follows that call is the first to get a spoiled config.
    const stopSpoiling = spoilAnswers(cloud, spoil);

    addAppAccount(cloud.stateOf(connectedApps), 'google-calendar', 'Work Calendar');
    await refreshConfig(pavu);
    await sendFromOverlay(pavu, [
      ['sendAction', { type: 'addTask', title: 'Water the plants' }],
      ['addDeskTask', 'Reorder my usual coffee'],
      ['getDeskFiles', {}],
      ['getMemoryFactHistory'],
    ]);
    await pavu.holdShortcut(() => pavu.speak('hello'));
    await pavu.bridge('spawnAgent', 'Compare standing desks', false);
    cloud.stateOf(phone).tasks.push({ id: 'pt_1', text: 'Say hello' });
    await pavu.process.control('emitPowerEvent', 'resume');
    await clickThrough(pavu.window('memory').getByRole('tab'));
    const box = await openControlCenter(pavu);
    await pavu.bridge('startDeskLive', 'news.example');
    await clickThrough(box.getByRole('tab', { name: 'Desk' }));
    await pavu.bridge('endDeskLive', null);
    await lookAround(pavu);
    stopSparingConfig();
    await refreshConfig(pavu);
    await expectNoMarkup(pavu);

    // Sound answers and a fresh config come first, as the spoiled one may have switched off what
    // the question needs.
    stopSpoiling();
    await refreshConfig(pavu);
    await expectUnharmed(pavu);

    // Spoiled tokens may well end the session, and nothing can follow them.
    spoilAnswers(cloud, spoil);
    // Forces the next call to get new tokens, which arrive spoiled. Its outcome isn't checked,
    // only what the pages show.
    cloud.accounts.expireAccessTokens();
    await pavu.bridge('listMeetings');
    await expectNoMarkup(pavu);
  });
}
