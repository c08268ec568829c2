/*
 * Runs the meetings manager against a test cloud that can be told to fail a request or a write-up,
 * and checks the events it emits, its state and the recording files left on disk. Several cases
 * share one start, a recording that is uploaded and still being written up. From there they move a
 * faked clock by one poll interval to bring out the next check, or call `refresh` to catch up
 * without one.
 */
import { once } from 'node:events';
import { minuteMs } from '@common/durations';
import { cloudTasks } from '@dev/cloud/meetings/cloudTasks';
import { signedInCloud, testCloud } from '@dev/testing/signedInCloud';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { meetingsUnderTest } from '@dev/testing/underTest/meetingsUnderTest';
import { afterEach, expect, it, vi } from 'vitest';
import { getMeeting } from './meetingsApi';
import { dropLocalCopy } from './recording/recordingsFolder';
import { createTask } from './tasksApi';

afterEach(() => void vi.useRealTimers());

async function withUploadedMeeting() {
  const test = await meetingsUnderTest();
  // Only the timers and the date are faked, so file and network work, which runs on real
  // callbacks, can still finish between the steps.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  await (await test.startRecording('Standup')).stopAfter(60);
  const [meetingId = ''] = test.manager.state.processingMeetingIds;
  // Listens before the clock moves, so an event of that very check can't be missed. The 5000 ms
  // match the poll interval in `ProcessingWatch`; after a failed read the next check would take 10
  // seconds.
  const nextCheck = (event: 'meetingReady' | 'meetingFailed' | 'change') => {
    const emitted = once(test.manager, event);
    vi.advanceTimersByTime(5000);
    return emitted.then(([payload]) => payload);
  };
  return { ...test, meetingId, nextCheck };
}

it('sends a failed meeting again from the local copy, once, and deletes the copy when the notes are ready', async () => {
  const { manager, meetings, meetingId, nextCheck, files } = await withUploadedMeeting();
  meetings.script.push({ failure: 'Busy.' });
  expect(await nextCheck('meetingFailed')).toEqual({ meetingId, title: 'Standup', reason: 'Busy.' });

  // The second call finds the id in `retrying` and returns at once, so the cloud ends up with one
  // meeting and not two. That meeting has a new id, and the local copy is filed under it.
  await Promise.all([manager.retryMeeting(meetingId), manager.retryMeeting(meetingId)]);
  const [newId] = manager.state.processingMeetingIds;
  expect(meetings.meetings.map(({ id }) => id)).toEqual([newId]);
  expect(files()).toEqual([`${newId}.json`, `${newId}.webm`]);

  expect(await nextCheck('meetingReady')).toMatchObject({ id: newId, title: 'Standup' });
  expect(files()).toEqual([]);
});

it('says why a retry is not possible', async () => {
  const { manager, cloud, meetings, meetingId, nextCheck } = await withUploadedMeeting();
  meetings.script.push({ failure: 'Busy.' });
  await nextCheck('meetingFailed');
  const notices: string[] = [];
  manager.on('meetingNotice', ({ message }) => notices.push(message));

  // Each attempt gets one step further. First the retry itself fails, once; then the upload from
  // the local copy is refused; at last there is no local copy to send.
  cloud.traffic.fail('POST /meetings/*/retry', 500, { message: 'Down', times: 1 });
  await manager.retryMeeting(meetingId);
  cloud.traffic.fail('POST /meetings', 500, { message: 'Full' });
  await manager.retryMeeting(meetingId);
  await dropLocalCopy(meetingId);
  await manager.retryMeeting(meetingId);
  expect(notices).toEqual([
    "Couldn't try again: Down",
    "Couldn't send the recording again: Full",
    expect.stringContaining('The recording is gone'),
  ]);
});

it('says nothing of a retry that a sign-out overtook', async () => {
  const { manager, meetingId } = await withUploadedMeeting();
  const onNotice = vi.fn();
  // `retryMeeting` runs up to its first await before `forgetUser` is called, so it holds the
  // signal of the user who then leaves.
  const retried = manager.on('meetingNotice', onNotice).retryMeeting(meetingId);
  manager.forgetUser();
  await retried;
  expect(onNotice).not.toHaveBeenCalled();
});

it.each([
  ['deletes', 'got ready', [], 0],
  ['keeps', 'failed', [{ failure: 'Busy.' }], 2],
])('%s the audio of a meeting that %s while Pavu was closed', async (_verb, _outcome, script, fileCount) => {
  const { manager, meetings, files } = await withUploadedMeeting();
  // Without a watch no poll can deal with the outcome, which leaves it to `refresh` to find the
  // meeting and decide about its two files.
  manager.stopWatching();
  meetings.script.push(...script);
  await manager.refresh();
  expect(files()).toHaveLength(fileCount);
});

it('gives up on a meeting after 45 minutes, and takes it up again at a refresh', async () => {
  const { manager, meetings, meetingId, nextCheck } = await withUploadedMeeting();
  meetings.processingMs = Infinity;
  // Moves the date without firing the pending timer, so the next check is the first one to run
  // past the deadline. The watch is dropped while the meeting is still processing.
  vi.setSystemTime(Date.now() + 45 * minuteMs);
  expect(await nextCheck('change')).toMatchObject({ processingMeetingIds: [] });

  await manager.refresh();
  expect(manager.state.processingMeetingIds).toEqual([meetingId]);
});

it('deletes the local audio with its meeting, and tells a meeting that is gone from a failure', async () => {
  const { manager, cloud, meetingId, files } = await withUploadedMeeting();
  // The two failures are used up by the first delete and by the read after it. A delete that
  // failed must leave the audio alone, and a failed read must throw, since null means that the
  // meeting is gone.
  cloud.traffic.fail('* /meetings/*', 500, { times: 2 });
  await manager.deleteMeeting(meetingId);
  expect(files()).toHaveLength(2);
  await expect(getMeeting(meetingId)).rejects.toThrow();

  await manager.deleteMeeting(meetingId);
  expect(files()).toEqual([]);
  expect(manager.state.processingMeetingIds).toEqual([]);
  expect(await getMeeting(meetingId)).toBeNull();
});

it('has the pages fetch again after an edit that the cloud refused', async () => {
  const { manager } = await meetingsUnderTest();
  expect(await manager.updateTask('t_unknown', { status: 'done' })).toBeNull();
  expect(manager.state.revision).toBe(1);
});

it('drops the previous user’s voice profile, also when it arrives late', async () => {
  const { manager, cloud } = await meetingsUnderTest();
  cloud.traffic.answer('GET /voice-profile', { isEnrolled: true });
  await manager.refresh();
  expect(manager.state.voiceProfile.isEnrolled).toBe(true);
  // The request is already under way when the user is forgotten, so its answer belongs to the
  // earlier generation and must not bring the profile back.
  const refreshed = manager.refresh();
  manager.forgetUser();
  await refreshed;
  expect(manager.state.voiceProfile.isEnrolled).toBe(false);
});

it('finds its tasks again after a restart of the personal cloud', async () => {
  const folder = temporaryFolder();
  await signedInCloud({ way: 'personal', folder });
  const task = await createTask({ title: 'Stretch', dueDate: null, notes: null, remindAt: null, source: 'manual' });
  expect((await testCloud({ way: 'personal', folder })).stateOf(cloudTasks).tasks).toEqual([task]);
});

it('keeps in the notes the whole of a title that is too long for a task', async () => {
  const { manager } = await meetingsUnderTest();
  // 80 times 5 characters and 3 more make 403. The title keeps 299 of them and an ellipsis, 300 in
  // all.
  const title = `${'word '.repeat(80)}end`;
  expect(await manager.addTask({ title })).toMatchObject({ title: `${title.slice(0, 299)}…`, notes: title });
});
