import { once } from 'node:events';
import { fault, toolCall } from '@dev/cloud/brain/replyParts';
import { phone } from '@dev/cloud/phoneRelay';
import { eventually } from '@dev/testing/eventually';
import { signIn } from '@dev/testing/signedInCloud';
import { sparksUnderTest } from '@dev/testing/underTest/sparksUnderTest';
import { expect, onTestFinished, test, vi } from 'vitest';
import { relayFor } from './relayFor';

const replyPollMs = 8000;
const taskPollMs = 20_000;

async function setUp() {
  const sparks = await sparksUnderTest();
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const takePhoneRequest = vi.fn(async (_text: string) => false);
  function startRelay() {
    const relay = relayFor(sparks.manager, takePhoneRequest);
    relay.start();
    onTestFinished(() => relay.dispose());
    return relay;
  }
  return { sparks, startRelay, takePhoneRequest, ...sparks.cloud.stateOf(phone) };
}

test('a question goes to the phone, and its answer comes back even after a restart', async () => {
  const { sparks, startRelay, events, replies } = await setUp();
  sparks.brain.willReply(toolCall('ask_user', { question: 'Oak or pine?' }), 'Oak it is.');
  const relay = startRelay();
  const sparkId = sparks.spawn({ title: 'Desks', placeId: 'pl_home' });
  const report = { sparkId, title: 'Desks', placeId: 'pl_home', question: null, summary: null };
  await eventually(() => expect(events.at(-1)).toEqual({ ...report, status: 'needs_you', question: 'Oak or pine?' }));

  relay.dispose();
  await sparks.restart();
  const restarted = startRelay();
  replies.push({ sparkId, text: 'oak' });
  vi.advanceTimersByTime(replyPollMs);
  await eventually(() => expect(events.at(-1)).toEqual({ ...report, status: 'done', summary: 'Oak it is.' }));
  expect(sparks.brain.asked.at(-1)?.toolResults[0]?.text).toContain('oak');

  await eventually(() => expect(sparks.manager.getState().summaries).toMatchObject([{ status: 'done' }]));
  const collect = vi.spyOn(restarted, 'collect');
  vi.advanceTimersByTime(replyPollMs);
  expect(collect).not.toHaveBeenCalled();
});

test("the previous user's spark reaches neither the next user's phone nor their brain, until they set it going", async () => {
  const { sparks, startRelay } = await setUp();
  const id = sparks.spawn();
  const { permissions } = await sparks.until(id, 'done');
  await sparks.restart();
  await signIn(sparks.cloud, sparks.cloud.accounts.addUser('Somebody Else').id);
  const reported = () => sparks.cloud.traffic.received('POST /me/sparks/events');
  startRelay();

  sparks.manager.setPermissions(id, permissions);
  await once(sparks.manager, 'stateChange');
  expect(sparks.manager.reader.getSparkBriefings()).toEqual([]);

  sparks.brain.willReply(fault.stall());
  sparks.manager.resume(id);
  await eventually(() => expect(reported().map(({ body }) => body)).toMatchObject([{ status: 'working' }]));
  expect(sparks.manager.reader.getSparkBriefings()).toMatchObject([{ id }]);
});

test('steps send nothing, and a report that failed goes again at the next change', async () => {
  const { sparks, startRelay, events } = await setUp();
  sparks.brain.willReply(fault.stall());
  const id = sparks.spawn();
  await sparks.until(id, 'working');
  const record = sparks.manager.store.getAgent(id) ?? expect.unreachable();
  sparks.manager.shutdown();
  sparks.cloud.traffic.fail('POST /me/sparks/events', 500, { times: 1 });
  const relay = startRelay();

  await eventually(() => {
    relay.report({ ...record, currentStep: `step ${Math.random()}` });
    expect(events).toHaveLength(1);
  });
  relay.report({ ...record, status: 'failed', statusDetail: 'No brain.' });
  await eventually(() => expect(events.map(({ summary }) => summary)).toEqual([null, 'No brain.']));
  expect(sparks.cloud.traffic.received('POST /me/sparks/events')).toHaveLength(3);
});

test('a task that Pavu declines becomes a spark, one that fails spares the rest, and none is logged with its secret', async () => {
  const { sparks, startRelay, takePhoneRequest, tasks } = await setUp();
  const log = vi.spyOn(console, 'log');
  const secret = `sk-ant-${'a1B2'.repeat(20)}`;
  takePhoneRequest.mockResolvedValueOnce(true).mockRejectedValueOnce(new Error('broken'));
  tasks.push(...[`use the key ${secret}`, 'fail', 'find a lamp'].map((text, index) => ({ id: `${index}`, text })));
  startRelay();
  await eventually(() => expect(sparks.manager.reader.getSparkBriefings()).toMatchObject([{ task: 'find a lamp' }]));
  expect(log.mock.calls.join('\n')).toContain('Task from the phone: use the key [redacted]');
});

test('tasks stay in the cloud until something can take them', async () => {
  const { sparks, startRelay, takePhoneRequest, tasks } = await setUp();
  takePhoneRequest.mockResolvedValue(true);
  tasks.push({ id: '1', text: 'find a lamp' });
  sparks.host.buildAgentBrain.mockReturnValue(null);
  await startRelay().collectTasks();
  expect(tasks).toHaveLength(1);

  sparks.host.buildAgentBrain.mockReset();
  vi.advanceTimersByTime(taskPollMs);
  await eventually(() => expect(takePhoneRequest).toHaveBeenCalledWith('find a lamp'));
});
