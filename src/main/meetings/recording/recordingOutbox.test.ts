import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { minuteMs } from '@common/durations';
import { meetingsUnderTest } from '@dev/testing/underTest/meetingsUnderTest';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { MeetingsManager } from '../meetingsManager';
import { recordingPath } from './recordingsFolder';

afterEach(() => void vi.useRealTimers());

async function untilState(manager: MeetingsManager, holds: () => boolean): Promise<void> {
  while (!holds()) await once(manager, 'change');
}

it('sends a recording again by itself after its upload failed', async () => {
  const { manager, cloud, meetings, files, startRecording } = await meetingsUnderTest();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  cloud.traffic.fail('POST /meetings', 503, { times: 1 });
  await (await startRecording('Standup')).stopAfter(60);
  expect(manager.state.hasUnsentRecording).toBe(true);

  vi.advanceTimersByTime(minuteMs);
  await untilState(manager, () => manager.state.processingMeetingIds.length > 0);
  const [meetingId] = manager.state.processingMeetingIds;
  expect(meetings.uploads).toMatchObject([{ title: 'Standup', durationSeconds: 60 }]);
  expect(files()).toEqual([`${meetingId}.json`, `${meetingId}.webm`]);
  expect(manager.state).toMatchObject({ hasUnsentRecording: false, recording: { error: null } });
});

it('stops promising to send a recording whose audio was deleted', async () => {
  const { manager, cloud, files, startRecording } = await meetingsUnderTest();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  cloud.traffic.fail('POST /meetings', 503, { times: 1 });
  const { recordingId, stopAfter } = await startRecording();
  await stopAfter(60);
  rmSync(recordingPath(recordingId));

  vi.advanceTimersByTime(minuteMs);
  await untilState(manager, () => !manager.state.hasUnsentRecording);
  expect(files()).toEqual([]);
});

it.each([
  ['never arrived', {}],
  ['arrived, but its answer did not', { afterBytes: 1 }],
])('makes one meeting, after a restart, of an upload that %s', async (_, cut) => {
  const { manager, host, cloud, meetings, files, startRecording } = await meetingsUnderTest();
  meetings.processingMs = Infinity;
  cloud.traffic.cutOff('POST /meetings', { ...cut, times: 1 });
  expect((await (await startRecording()).stopAfter(60)).isStopped).toBe(false);
  manager.stopWatching();

  const restarted = new MeetingsManager(host);
  onTestFinished(() => restarted.stopWatching());
  await Promise.all([restarted.refresh(), restarted.refresh()]);
  expect(meetings.uploads).toHaveLength(1);
  expect(files()).toEqual(meetings.meetings.flatMap(({ id }) => [`${id}.json`, `${id}.webm`]));
});

it('keeps a recording whose session ended for the account that made it, and for no other', async () => {
  const { manager, host, meetings, files, startRecording } = await meetingsUnderTest();
  const { confirmStop } = await startRecording('Private');
  const { userId: owner } = host;
  host.userId = () => 'u_second';
  manager.forgetUser();
  confirmStop(60);
  await expect.poll(files).toHaveLength(2);
  await manager.refresh();
  expect(meetings.uploads).toEqual([]);
  expect(manager.state).toMatchObject({ hasUnsentRecording: false, recording: { phase: 'idle', error: null } });

  host.userId = owner;
  await manager.refresh();
  expect(meetings.uploads).toMatchObject([{ title: 'Private' }]);
});
