/*
 * Follows recordings from start to upload through the real manager, with a test cloud and a test
 * audio page around it. `startRecording` gives a running recording, while `askToStart` leaves the
 * page's confirmations to the test, so that it can place a stop or discard between them. Results
 * are read from three sides: the state that is shown, the uploads that the cloud took, and the
 * files left on disk.
 */
import { once } from 'node:events';
import { mkdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { hourMs } from '@common/durations';
import { lacks } from '@dev/testing/machineNeeds';
import { meetingsUnderTest } from '@dev/testing/underTest/meetingsUnderTest';
import { afterEach, expect, it, vi } from 'vitest';
import { recordingPath, recordingsDirectory } from './recordingsFolder';

afterEach(() => void vi.useRealTimers());

/**
 * Intervals, immediates and microtasks stay real, so that file and network work can go on while
 * the test moves the clock.
 */
const fakeTimeouts = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });

it('lets only its owner read a recording', async ({ skip }) => {
  skip(...lacks('fileModes'));
  const { recordingId } = await (await meetingsUnderTest()).startRecording();
  // The mask removes the file type bits from the mode. `statSync` throws while the file is
  // missing, and the poll tries again.
  await expect.poll(() => statSync(recordingPath(recordingId)).mode & 0o777).toBe(0o600);
});

it('streams the sound to a file, uploads it with its facts, and keeps it under the meeting’s id', async () => {
  const { manager, audio, meetings, files, startRecording } = await meetingsUnderTest();
  const { recordingId, stopAfter } = await startRecording('  Standup ');
  audio.emit({ type: 'meetingMicActivity', recordingId, spans: [[1, 2.5]] });
  // An error under a foreign id must not stop this recording or show up in its state.
  audio.emit({ type: 'meetingRecordingError', recordingId: 'another', message: 'Not ours' });
  await expect.poll(() => readFileSync(recordingPath(recordingId), 'utf8')).toBe('sound');
  // Changed in mid-recording on purpose: the setting is read again when the recording is stopped,
  // so the upload carries the new value.
  manager.setSettings({ keepAudio: true });

  // The length is uploaded in whole seconds: 299.6 becomes 300.
  expect((await stopAfter(299.6)).isStopped).toBe(true);
  const [upload] = meetings.uploads;
  expect(upload).toMatchObject({ title: 'Standup', durationSeconds: 300, keepAudio: true, micActivity: [[1, 2.5]] });
  expect(await upload?.audio.text()).toBe('sound');
  const [meetingId] = manager.state.processingMeetingIds;
  expect(files()).toEqual([`${meetingId}.json`, `${meetingId}.webm`]);
  expect(manager.state.recording).toMatchObject({ phase: 'idle', error: null });
});

it('drops a recording that is too short, and keeps the file of one that could not be sent', async () => {
  const { manager, cloud, files, startRecording } = await meetingsUnderTest();
  // The limit of 5 seconds is compared with the unrounded length, so 4.9 is dropped although it
  // would round to 5. The stop after exactly 5 below gets as far as the upload.
  await (await startRecording()).stopAfter(4.9);
  expect(manager.state.recording.error).toBe('That was too short to take notes on.');
  expect(files()).toEqual([]);

  cloud.traffic.fail('POST /meetings', 503, { message: 'Busy' });
  const { recordingId, stopAfter } = await startRecording();
  expect((await stopAfter(5)).isStopped).toBe(false);
  expect(manager.state.recording).toMatchObject({ phase: 'idle', error: "Couldn't send the recording: Busy" });
  expect(files()).toEqual([`${recordingId}.webm`, `${recordingId}.webm.unsent`]);
});

it('does not fail the stop when the local copy cannot be kept', async () => {
  const { cloud, startRecording } = await meetingsUnderTest();
  // The cloud takes the recording, but before its answer is passed on, a folder with something in
  // it occupies the name meant for the local copy. The answer is cloned because a body can be read
  // just once.
  cloud.traffic.intercept('POST /meetings', async (_, proceed) => {
    const answer = await proceed();
    const { data } = JSON.parse(await answer.clone().text());
    mkdirSync(join(recordingsDirectory(), `${data.meeting.id}.webm`, 'in the way'), { recursive: true });
    return answer;
  });
  expect((await (await startRecording()).stopAfter(60)).isStopped).toBe(true);
});

it.each(['before', 'after'])('leaves no microphone open when discarded just %s the page has started', async (when) => {
  const { manager, audio, files, askToStart } = await meetingsUnderTest();
  const { recordingId, outcome, confirmStart, confirmStop } = await askToStart();
  // A stop is refused while the phase is still `starting`; `discard` is the way out of a start.
  expect((await manager.stop()).isStopped).toBe(false);
  // Nothing is awaited between this and the discard, so the manager has not yet moved on to
  // `recording` even when the page has confirmed.
  if (when === 'after') confirmStart();
  const discarded = manager.discard();
  if (when === 'before') confirmStart();
  await expect.poll(() => audio.commands).toContainEqual({ type: 'stopMeetingRecording', recordingId });
  confirmStop(0);

  await discarded;
  expect((await outcome).isStarted).toBe(false);
  expect(manager.state.recording).toMatchObject({ phase: 'idle', error: null });
  expect(files()).toEqual([]);
});

it('can still stop a recording that was started during an upload', async () => {
  const { manager, cloud, meetings, startRecording } = await meetingsUnderTest();
  // Keeps the first upload pending while the second recording starts. That start advances the
  // generation, so the first stop, when it ends, can no longer set the state to idle over the
  // second.
  const release = cloud.traffic.hold('POST /meetings');
  const firstStop = (await startRecording('First')).stopAfter(60);
  const second = await startRecording('Second');
  release();
  await firstStop;
  expect(manager.state.recording).toMatchObject({ phase: 'recording', title: 'Second' });

  await second.stopAfter(60);
  expect(meetings.uploads.map(({ title }) => title)).toEqual(['First', 'Second']);
});

it('gives up a start that the page never confirms', async () => {
  const { audio, files, askToStart } = await meetingsUnderTest();
  fakeTimeouts();
  const { recordingId, outcome } = await askToStart();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await outcome).toEqual({ isStarted: false, message: expect.stringContaining('didn’t start in time') });
  // The page is told to stop although it never confirmed, in case it opens the microphone late.
  expect(audio.commands.at(-1)).toEqual({ type: 'stopMeetingRecording', recordingId });
  expect(files()).toEqual([]);
});

it('stops at the limit and uploads, even when the page does not report its stop', async () => {
  const { manager, meetings, startRecording } = await meetingsUnderTest();
  fakeTimeouts();
  await startRecording();
  await vi.advanceTimersByTimeAsync(3 * hourMs);
  expect(manager.state.recording).toMatchObject({ phase: 'uploading', error: 'Stopped at the 3-hour limit' });
  // The page stays silent, so the recorder has to give up waiting for it. The fake clock has then
  // run 3 × 3600 + 15 = 10,815 seconds, the length expected below.
  await vi.advanceTimersByTimeAsync(15_000);
  vi.useRealTimers();
  await expect.poll(() => meetings.uploads).toMatchObject([{ durationSeconds: 10_815 }]);
});

it('uploads what it has when the audio page crashes, instead of seeming to record on', async () => {
  const { manager, audio, meetings, startRecording } = await meetingsUnderTest();
  vi.useFakeTimers({ toFake: ['Date'] });
  await startRecording();
  // Moves the clock an hour without running timers, so that the recording is not dropped as too
  // short.
  vi.setSystemTime(Date.now() + hourMs);
  audio.crash();
  expect(manager.state.recording).toMatchObject({ phase: 'uploading', error: expect.stringContaining('audio engine') });
  // The change to `uploading` was emitted during the crash call, so the next one marks the end of
  // the upload.
  await once(manager, 'change');
  expect(await meetings.uploads[0]?.audio.text()).toBe('sound');
});

it('says at once when the cloud takes no recordings', async () => {
  const { manager, host, audio } = await meetingsUnderTest();
  // With no minutes allowed, the start fails before it reaches the recorder, which is why the page
  // gets no command.
  host.maxRecordingMinutes = () => 0;
  expect((await manager.start()).isStarted).toBe(false);
  expect(manager.state.recording.error).toContain("doesn't write up meetings");
  expect(audio.commands).toEqual([]);
});

it('shows that the system audio has ended, and goes on showing why a recording stopped by itself', async () => {
  const { manager, audio, meetings, startRecording } = await meetingsUnderTest();
  vi.useFakeTimers({ toFake: ['Date'] });
  const { recordingId } = await startRecording();
  audio.emit({ type: 'meetingSystemAudioEnded', recordingId });
  expect(manager.state.recording).toMatchObject({ phase: 'recording', isSystemAudioCaptured: false });

  vi.setSystemTime(Date.now() + hourMs);
  audio.emit({ type: 'meetingRecordingError', recordingId, message: 'No microphone' });
  // The reason is still there in `idle`, after the upload has succeeded.
  await expect.poll(() => manager.state.recording).toMatchObject({ phase: 'idle', error: 'No microphone' });
  expect(meetings.uploads).toMatchObject([{ isSystemAudioCaptured: false }]);
});

it('does not lose a stopped recording to the discard of the next', async () => {
  const { manager, meetings, files, startRecording } = await meetingsUnderTest();
  const { confirmStop } = await startRecording('First');
  const stopped = manager.stop();
  // The second start waits for the recorder to finish the first recording, and the discard hits it
  // there. The recorder's `discard` then returns at once, because what is being finished belongs
  // to the pending stop.
  const overtaken = [manager.start('Second'), manager.discard()];
  confirmStop(60);
  await Promise.all([stopped, ...overtaken]);
  expect(meetings.uploads).toMatchObject([{ title: 'First' }]);
  expect(files()).toHaveLength(2);
});
