/*
 * Checks what becomes of recordings that could not be sent at once: failed uploads, sessions that
 * end, and runs that are cut off. A restart is played by a second `MeetingsManager` on the same
 * host and folder, so what it knows of a recording comes from the files. The recurring demand is
 * that the cloud ends up with one meeting per recording, under the account that made it.
 */
import { once } from 'node:events';
import { rmSync, statSync, utimesSync } from 'node:fs';
import { dayMs, minuteMs } from '@common/durations';
import { liveWebm } from '@dev/testing/samples/liveWebm';
import { meetingsUnderTest } from '@dev/testing/underTest/meetingsUnderTest';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { MeetingsManager } from '../meetingsManager';
import { cleanupStale, listUnsent, recordingPath } from './recordingsFolder';

afterEach(() => void vi.useRealTimers());

/**
 * Waits on events instead of polling, and returns at once if the condition already holds. If it
 * never does, the test runs into its time limit.
 */
async function untilState(manager: MeetingsManager, holds: () => boolean): Promise<void> {
  while (!holds()) await once(manager, 'change');
}

it('sends a recording again by itself after its upload failed', async () => {
  const { manager, cloud, meetings, files, startRecording } = await meetingsUnderTest();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  cloud.traffic.fail('POST /meetings', 503, { times: 1 });
  await (await startRecording('Standup')).stopAfter(60);
  expect(manager.state.hasUnsentRecording).toBe(true);

  // Brings on the retry. The failure above was set for one request, so this one goes through.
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
  // The record of the unsent recording is still there, but its sound is gone. The retry has to
  // remove the record instead of trying for ever.
  rmSync(recordingPath(recordingId));

  vi.advanceTimersByTime(minuteMs);
  await untilState(manager, () => !manager.state.hasUnsentRecording);
  expect(files()).toEqual([]);
});

// In the second case the cloud has already made the meeting when the connection breaks, so sending
// again must not make another.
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
  // Two refreshes at once must not send the recording twice.
  await Promise.all([restarted.refresh(), restarted.refresh()]);
  expect(meetings.uploads).toHaveLength(1);
  expect(files()).toEqual(meetings.meetings.flatMap(({ id }) => [`${id}.json`, `${id}.webm`]));
});

it('keeps a recording whose session ended for the account that made it, and for no other', async () => {
  const { manager, host, meetings, startRecording } = await meetingsUnderTest();
  const { confirmStop } = await startRecording('Private');
  const { userId: owner } = host;
  // The account changes before the recording is finished. Its record must still name the user
  // noted at the start, not the one the host reports now.
  host.userId = () => 'u_second';
  manager.forgetUser();
  confirmStop(60);
  await expect.poll(() => listUnsent()).toMatchObject([{ durationSeconds: 60 }]);
  await manager.refresh();
  expect(meetings.uploads).toEqual([]);
  expect(manager.state).toMatchObject({ hasUnsentRecording: false, recording: { phase: 'idle', error: null } });

  host.userId = owner;
  await manager.refresh();
  expect(meetings.uploads).toMatchObject([{ title: 'Private' }]);
});

/** A recording of `sound` that is never stopped, and the means to start Pavu again beside it. */
async function runningRecording(sound: Buffer) {
  const test = await meetingsUnderTest();
  test.meetings.processingMs = Infinity;
  const { recordingId, confirmStart, outcome } = await test.askToStart('Standup');
  confirmStart();
  await outcome;
  test.audio.emit({ type: 'meetingAudioChunk', recordingId, data: sound });
  const path = recordingPath(recordingId);
  // The sound is written asynchronously. Waiting for the full size makes sure that a restart
  // measures the whole of it.
  await expect.poll(() => statSync(path, { throwIfNoEntry: false })?.size).toBe(sound.length);

  // Starts a manager for the given account, lets it refresh twice at once, and stops it again so
  // that it does not work on beside the next one.
  async function startAgain(userId = test.host.userId()) {
    const restarted = new MeetingsManager({ ...test.host, userId: () => userId });
    onTestFinished(() => restarted.stopWatching());
    await Promise.all([restarted.refresh(), restarted.refresh()]);
    restarted.stopWatching();
  }
  return { ...test, recordingId, path, startAgain };
}

it('sends what there is of a recording that was cut off: once, to its own account, even weeks later', async () => {
  // Without its last 50 bytes the final block is incomplete. The whole blocks before it reach 40
  // seconds, and the file is cut back to them.
  const { manager, cloud, audio, meetings, recordingId, path, startAgain } = await runningRecording(
    liveWebm(40.1).subarray(0, -50),
  );
  // Against a length of 40 seconds, the first span stays, the second is clipped to [39, 40], and
  // the third is dropped because it starts after the end.
  const spans: [number, number][] = [
    [1, 2],
    [39, 42],
    [43, 44],
  ];
  audio.emit({ type: 'meetingMicActivity', recordingId, spans });
  manager.setSettings({ keepAudio: true });
  await manager.refresh();
  await startAgain('u_second');
  expect(meetings.uploads).toEqual([]);

  // Ages both the sound and its record, so that the cleanup would have reason to take them if they
  // were not waiting to be sent.
  const longAgo = new Date(Date.now() - 20 * dayMs);
  for (const each of [path, `${path}.unsent`]) utimesSync(each, longAgo, longAgo);
  await cleanupStale();
  cloud.traffic.cutOff('POST /meetings', { times: 1 });
  cloud.traffic.cutOff('POST /meetings', { afterBytes: 1, times: 1 });
  // Two uploads are set to break, one before it arrives and one after. Four starts leave further
  // tries after both, and still one meeting may result.
  for (let start = 0; start < 4; start++) await startAgain();

  expect(meetings.uploads).toMatchObject([
    {
      title: 'Standup',
      durationSeconds: 40,
      keepAudio: true,
      micActivity: [
        [1, 2],
        [39, 40],
      ],
    },
  ]);
  const [upload] = meetings.uploads;
  // The end is reckoned from the start plus the measured length, not from the time of the restart.
  expect(Date.parse(upload?.endedAt ?? '') - Date.parse(upload?.startedAt ?? '')).toBe(40_000);
  expect(upload?.audio.size).toBe(liveWebm(40).length);
  expect(listUnsent()).toEqual([]);
});

// An empty file measures as zero seconds and is dropped as too short, like the one of 3 seconds.
// The last has 60 seconds, enough to be sent, so the discard alone must hold it back.
it.each([
  ['had no sound yet', Buffer.alloc(0), false],
  ['was too short', liveWebm(3), false],
  ['was being discarded', liveWebm(60), true],
])('sends nothing of a recording that %s when Pavu ended', async (_, sound, isDiscarded) => {
  const { manager, audio, meetings, recordingId, files, startAgain } = await runningRecording(sound);
  if (isDiscarded) {
    // Not awaited, as the page never confirms the stop. The late speech span must not write the
    // record anew: `noteRecording` does nothing once the phase is idle.
    void manager.discard();
    audio.emit({ type: 'meetingMicActivity', recordingId, spans: [[1, 2]] });
  }
  await startAgain();
  expect(meetings.uploads).toEqual([]);
  await expect.poll(files).toEqual([]);
});
