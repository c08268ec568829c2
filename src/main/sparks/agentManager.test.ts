/*
 * Runs the spark manager from end to end against a scripted brain and a fake host. A test queues
 * replies, sends a spark, waits for a status, and then reads what the brain was asked, what was
 * stored and what the host was told. Replies are used up in the order of the requests, whichever
 * spark asks, so the order of spawns and waits decides who gets which. A finish call ends a run as
 * done, while ask_user leaves it at needs_you until a message comes.
 */
import { existsSync } from 'node:fs';
import { emptyCloudState } from '@common/shell/cloudState';
import { emptyAgentUsage } from '@common/sparks/agentDetail';
import type { AgentEvent } from '@common/sparks/agentsState';
import { fault, thinking, toolCall } from '@dev/cloud/brain/replyParts';
import { eventually } from '@dev/testing/eventually';
import { lacks } from '@dev/testing/machineNeeds';
import { sparksUnderTest } from '@dev/testing/underTest/sparksUnderTest';
import { testMemoryStore } from '@dev/testing/underTest/testMemory';
import { PlacesManager } from '@main/places/placesManager';
import { expect, onTestFinished, test } from 'vitest';
import { computeAgentUnits } from './manager/agentUnits';

const finish = toolCall('finish', { summary: 'I found 3 desks. One is oak.' });
const ask = toolCall('ask_user', { question: 'Which size? I need it to go on.' });

test('the first message carries the screen, memory, places, role and task; a place tool files the spark', async () => {
  const { brain, spawn, until, host, manager } = await sparksUnderTest();
  const memory = testMemoryStore();
  await memory.remember({ statement: 'The user wants a standing desk' });
  // The memory and the places must be on the host before the spawn, because the first message is
  // put together from them.
  host.getMemoryStore.mockReturnValue(memory);
  const places = new PlacesManager();
  onTestFinished(() => places.dispose());
  const { place: office } = await places.createPlace('Office');
  const { place: home } = await places.createPlace('Home');
  await places.refresh();
  host.getPlacesManager.mockReturnValue(places);
  // Both calls are in one reply, so a spark files itself and finishes within a single request.
  // That makes asked[1] the first request of the second spark.
  const reply = [toolCall('file_in_place', { place: 'Home', line: 'Compared desks' }), finish];
  brain.willReply(reply, reply);

  const fromPlace = spawn({ useScreenContext: true, role: 'Desk Scout', placeId: office.id });
  expect((await until(fromPlace, 'done')).context?.appName).toBe('Safari');
  // toEqual fixes the order as well: the screen and its facts come first, the task last. The role
  // goes in as "Desk Scout" and is expected in lower case.
  expect(brain.asked[0]?.messages[0]?.texts).toEqual([
    expect.stringMatching(/^screen 1: .*\. this is what the user was looking at when they sent you\.$/),
    '<screen_context>\nfrontmost app: Safari\nwindow: Desks\n</screen_context>',
    expect.stringMatching(/^<memory>.*standing desk/s),
    expect.stringMatching(/^<places>.*\nthe user sent you from the place "Office": your work belongs there\.$/s),
    "your role: desk scout (that's what the user sees you as).",
    'your task:\nfind a desk',
  ]);

  const withoutMemory = spawn({ permissions: { memoryRead: false } });
  await until(withoutMemory, 'done');
  expect(brain.asked[1]?.context).not.toContain('<memory>');
  // The first spark was sent from Office and stays there although it asked to be filed in Home.
  // The second had no place, so the tool call decides.
  expect([fromPlace, withoutMemory].map((id) => manager.store.getAgent(id)?.placeId)).toEqual([office.id, home.id]);
});

test('nothing is sent without a task, a brain or the feature', async () => {
  const { manager, host } = await sparksUnderTest();
  const spawn = (task: string) => manager.spawn({ task, useScreenContext: false });
  expect(spawn('  ')).toBeNull();
  // The override lasts for one read, which the check in the next spawn uses up. The brain case
  // below therefore runs with sparks switched on again.
  host.getCloudState.mockReturnValueOnce({
    ...emptyCloudState,
    agentsConfig: { ...emptyCloudState.agentsConfig, enabled: false },
  });
  expect(spawn('find a desk')).toBeNull();
  host.buildAgentBrain.mockReturnValue(null);
  expect([spawn('find a desk'), manager.getState().brainSupport]).toEqual([null, 'none']);
});

test('the control center reuses the screen it saw on opening, and a failed capture stops nothing', async () => {
  const { manager, host, until } = await sparksUnderTest();
  const { captureAgentScreenContext, withBrowserTab } = host.screenContext;
  captureAgentScreenContext.mockRejectedValueOnce(new Error('no permission'));
  const send = async () => until((await manager.spawnFromControlCenter('find a desk', true, null)) ?? '', 'done');
  // The failed capture leaves the context null, but the spark still runs to its end.
  expect((await send()).context).toBeNull();

  manager.prepareControlCenterContext();
  expect([(await send()).context?.appName, (await send()).context?.appName]).toEqual(['Safari', 'Safari']);
  // Two captures in all, the failed one and one more, so both later sparks shared the same screen.
  expect([captureAgentScreenContext.mock.calls.length, withBrowserTab.mock.calls.length]).toEqual([2, 2]);
});

test('stopAll also stops a spark made a moment ago, which takes no message while it is queued', async () => {
  const { brain, spawn, until, manager, detailOf } = await sparksUnderTest();
  brain.willReply(ask);
  const waiting = spawn();
  await until(waiting, 'needs_you');
  // Nothing is awaited after this spawn, so the spark is still being prepared and has no run that
  // could take a message.
  const justMade = spawn();
  expect(manager.sendMessage(justMade, 'oak')).toBe(false);

  expect(manager.stopAll()).toBe(2);
  expect((await until(waiting, 'stopped')).summary.statusDetail).toBe('Stopped with all sparks.');
  expect([detailOf(justMade).summary.status, manager.stopAll()]).toEqual(['stopped', 0]);
  // Only the waiting spark reached the brain. The other one must not start when its preparation
  // ends after the stop.
  expect(brain.asked).toHaveLength(1);
});

test('a spark stopped before its first request starts from its task, once; one that lost its conversation does not', async () => {
  const { brain, spawn, until, manager } = await sparksUnderTest();
  const id = spawn({ useScreenContext: true });
  // The first preparation is still under way when the message resumes the spark. If it also
  // started a run, the brain would be asked twice, and the list below allows one request.
  manager.stop(id);
  expect(manager.sendMessage(id, 'in oak')).toBe(true);
  expect((await until(id, 'done')).timeline[1]).toMatchObject({ kind: 'user', text: 'in oak' });
  expect(brain.asked.map(({ messages }) => messages[0]?.texts.slice(-2))).toEqual([
    ['your task:\nfind a desk', 'message from the user: in oak'],
  ]);

  // With an empty conversation there is nothing to go on from, so resume refuses.
  manager.store.saveConversation(id, []);
  expect(manager.resume(id)).toBe(false);
});

test('after a restart a working spark can be resumed, and a waiting one answered', async () => {
  const sparks = await sparksUnderTest('anthropic-key');
  const { brain, spawn, until, untilAsked, detailOf } = sparks;
  // The question stands between two file listings. The first listing gets its result, the question
  // holds the run, and the second is cut off by the restart, which explains the three tool results
  // checked below.
  brain.willReply([thinking('hm'), toolCall('list_files'), ask, toolCall('list_files')], fault.stall(), finish, finish);
  const waiting = spawn();
  await until(waiting, 'needs_you');
  const working = spawn();
  // The second request is the one that stalls, which keeps this spark at work until the restart.
  await untilAsked(2);

  // From here on the manager is read from sparks, because the restart puts a new one there.
  await sparks.restart();
  expect(sparks.manager.getState().summaries).toMatchObject([
    { id: working, status: 'stopped', statusDetail: 'Pavu restarted' },
    { id: waiting, status: 'needs_you' },
  ]);

  expect(sparks.manager.sendMessage(waiting, 'big')).toBe(true);
  expect(detailOf(waiting).summary.currentStep).toBeNull();
  expect((await until(waiting, 'done')).timeline[2]).toMatchObject({ kind: 'question', answer: 'big' });
  expect(brain.asked[2]?.toolResults).toMatchObject([
    { text: '(empty)' },
    { text: 'The user replied: big' },
    { text: expect.stringMatching(/^This did not finish/), isError: true },
  ]);
  // The thought from the first reply must not go back to the brain with a signature.
  expect(JSON.stringify(brain.asked[2]?.body)).not.toContain('"signature"');

  expect(sparks.manager.resume(working)).toBe(true);
  await until(working, 'done');
});

test('a result is notified and announced, counts as heard once seen, and is news again after a follow-up', async () => {
  const { brain, spawn, until, manager, host, cloud } = await sparksUnderTest();
  // The second reply is plain text without a finish call, and it also ends the run as done.
  brain.willReply(finish, 'Pine is cheaper.');
  const id = spawn();
  await until(id, 'done');
  const [notification] = cloud.fake.notifications.show.mock.calls[0] ?? [];
  expect(notification).toMatchObject({ title: 'Your shopping scout found 3 desks', isSilent: true });
  notification?.onClick();
  expect(host.openControlCenter).toHaveBeenCalledWith({ view: 'agents', agentId: id });

  manager.markSeen(id);
  expect(manager.reader.getSparkBriefings()).toMatchObject([
    { heardAt: expect.any(Number), summary: 'I found 3 desks. One is oak.' },
  ]);
  // With a moment far in the future passed in, the spark is still listed but without its summary.
  expect(manager.reader.getSparkBriefings(Date.now() * 2)).toMatchObject([{ summary: null }]);

  manager.setSettings({ notifyOnDone: false, speakSummaries: false });
  manager.sendMessage(id, 'and pine?');
  await until(id, 'done');
  expect(brain.asked[1]?.messages.at(-1)?.texts).toEqual(['message from the user: and pine?']);
  expect(manager.reader.getSparkBriefing(id)).toMatchObject({ heardAt: null, summary: 'Pine is cheaper.' });
  // Both counts still come from the first result, as the settings were switched off before the
  // follow-up.
  expect([cloud.fake.notifications.show.mock.calls.length, host.announceSpark.mock.calls.length]).toEqual([1, 1]);
});

test('text streams at once, changes are coalesced, and the state follows', async () => {
  const { brain, spawn, manager, detailOf } = await sparksUnderTest();
  const events: AgentEvent[] = [];
  manager.on('agentEvent', (event) => events.push(event));
  const steps = Array.from({ length: 30 }, () => toolCall('report_progress', { step: 'Working' }));
  brain.willReply(['Hello.', ...steps, finish]);
  const id = spawn();

  // The cached summaries are rebuilt on a timer, so the new status shows here a little later than
  // in the store.
  await eventually(() => expect(manager.getState().summaries[0]?.status).toBe('done'));
  expect(manager.getState().summaries).toEqual([detailOf(id).summary]);
  expect(detailOf(id).summary.units).toBeGreaterThan(0);
  expect(events).toContainEqual({ type: 'textDelta', agentId: id, text: 'Hello.' });
  // Thirty progress steps sent one by one would give at least thirty events; fewer than six shows
  // that they were merged.
  expect(events.length).toBeLessThan(6);
});

test('a spark deleted in the middle of a command leaves its folder and no rows', async ({ skip }) => {
  skip(...lacks('bubblewrap'));
  const { brain, spawn, manager, detailOf, cloud } = await sparksUnderTest();
  // The file proves that the command has started, and the sleep keeps it running while the spark
  // is deleted.
  brain.willReply(toolCall('run_command', { command: 'touch made; sleep 20' }));
  const id = spawn();
  // Read before the delete, since the record that holds the path goes with it.
  const made = `${detailOf(id).workspacePath}/made`;
  await eventually(() => expect(existsSync(made)).toBe(true));

  manager.delete(id);
  // Listening only after the delete is early enough, because delete starts a timer for this event
  // and does not emit it at once.
  await new Promise<void>((resolve) => manager.once('stateChange', resolve));
  await eventually(() => expect(cloud.fake.processes.spawn.mock.results[0]?.value.signalCode).toBe('SIGKILL'));
  const { store } = manager;
  expect([manager.getState().summaries, store.getTimeline(id), store.getArtifacts(id)]).toEqual([[], [], []]);
  expect(existsSync(made)).toBe(true);
});

test('settings are merged and kept in range, and units weigh what was used', async () => {
  const { manager } = await sparksUnderTest();
  // 2 is raised to 5, 500 is lowered to 240 and 37.6 is rounded to 38. Undefined leaves the 38 in
  // place, while null is stored as it is.
  const limits = [2, 500, 37.6, undefined, null].map((maxRuntimeMinutes) => {
    manager.setSettings({ maxRuntimeMinutes, permissionDefaults: { web: false } });
    return manager.getSettings().maxRuntimeMinutes;
  });
  expect(limits).toEqual([5, 240, 38, 38, null]);
  expect(manager.getSettings().permissionDefaults).toMatchObject({ web: false, commands: true });

  const usage = {
    ...emptyAgentUsage,
    inputTokens: 10_000,
    outputTokens: 2000,
    cacheReadInputTokens: 50_000,
    webSearchRequests: 2,
  };
  expect(computeAgentUnits(usage, emptyCloudState.agentsConfig)).toBe(31_600);
});
