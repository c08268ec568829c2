/*
 * Plays meetings, tasks, reminders and the voice print through the whole app against a test cloud,
 * and checks both what the user sees and what the cloud received. Cloud failures are arranged
 * before the action they are to hit; then the test speaks, clicks or sends actions, and reads
 * windows, notifications and the log. The cloud's state objects are live: a test changes them in
 * place and reads results from the same object. Recordings are judged by decoding the upload and
 * by the files still kept on disk.
 */
import { readdirSync, statSync } from 'node:fs';
import { hourMs } from '@common/durations';
import { Refusal } from '@dev/cloud/frame/replies';
import { cloudMeetings } from '@dev/cloud/meetings/cloudMeetings';
import { cloudTasks, makeTask } from '@dev/cloud/meetings/cloudTasks';
import type { ReceivedUpload } from '@dev/cloud/meetings/receivedUpload';
import { voiceProfile } from '@dev/cloud/meetings/voiceProfile';
import { recognizer } from '@dev/cloud/recognition/recognizer';
import { CaptureDevices } from '@dev/harness/captureDevices';
import { controlCenter, openControlCenter, openSettingsSection } from '@dev/harness/controlCenter';
import { replaceModels } from '@dev/harness/replaceModels';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { expect, needs, test } from './fixtures';

test.use({
  pavuOptions: {
    desktop: { isReducedMotion: true },
    hurriedFiles: ['processingWatch.ts', 'reminderScheduler.ts', 'recordingOutbox.ts'],
  },
});

/**
 * Passed as the step to resume at. The test then replaces the models and clicks Continue, which
 * begins the check; resuming at the check itself would start its clock too early.
 */
const stepBeforeMicCheck = 3;

/**
 * Gives the whole recorded list as 'title: body', so comparing it with an exact list also shows a
 * notification that came twice.
 */
const notifications = async (pavu: RunningPavu) =>
  (await pavu.process.control('record')).notifications.map(({ title, body }) => `${title}: ${body}`);

/**
 * A recording stays here until its notes are ready: the tests expect two files after a failed
 * write-up and none after a good one.
 */
const keptFiles = (pavu: RunningPavu) => readdirSync(pavu.profile.path('meeting-recordings'));

/**
 * Decodes in the app's audio page, as Node has no OfflineAudioContext. The bytes cross as a plain
 * number array, and without an upload that array is empty, which decodeAudioData rejects.
 */
async function soundOf(pavu: RunningPavu, upload: ReceivedUpload | undefined) {
  const bytes = [...((await upload?.audio.bytes()) ?? [])];
  return (await pavu.frame('audio')).evaluate(async (bytes) => {
    // The context's single frame doesn't cut the sound: decodeAudioData returns the full length,
    // resampled to 16,000 samples a second.
    const sound = await new OfflineAudioContext(1, 1, 16_000).decodeAudioData(Uint8Array.from(bytes).buffer);
    const peak = sound.getChannelData(0).reduce((loudest, sample) => Math.max(loudest, sample), 0);
    return { seconds: sound.duration, peak };
  }, bytes);
}

test('a meeting outlasts a failed upload and a failed write-up, and is announced and read', async ({
  startPavu,
  cloud,
}) => {
  needs('speech');
  // Changes the cloud's own object and returns it, so uploads can be read from it later. The first
  // write-up is scripted to fail and the first upload is cut off, both before the app starts.
  const meetings = Object.assign(cloud.stateOf(cloudMeetings), { processingMs: 0 });
  meetings.script.push({ failure: 'The service was busy.' });
  cloud.traffic.cutOff('POST /meetings', { times: 1 });
  const pavu = await startPavu();

  await pavu.send({ type: 'startMeetingNotes', title: 'Offsite' });
  const pillClock = pavu.overlay.getByTitle('Taking meeting notes', { exact: true });
  await expect(pillClock).toBeVisible();
  await pavu.speak("The lake house is free that week. I'll book it tomorrow.");
  await pavu.speak('Good. I can ask them about the bus.', 'system');
  // Matches 00:00 to 00:05, so this waits until the clock shows at least 00:06, which is why the
  // upload must hold more than five seconds.
  await expect(pillClock).not.toHaveText(/00:0[0-5]/);
  await pavu.click(pavu.overlay.getByRole('button', { name: 'Stop meeting notes and summarize' }));

  // One entry only: the upload that was cut off is sent again without a word to the user.
  await expect.poll(() => notifications(pavu)).toEqual(["Couldn't write up Offsite: The service was busy."]);
  const [first] = meetings.uploads;
  expect(first).toMatchObject({ title: 'Offsite', isSystemAudioCaptured: true, keepAudio: false });
  expect(first?.micActivity).not.toEqual([]);
  const { seconds, peak } = await soundOf(pavu, first);
  expect(seconds).toBeGreaterThan(5);
  expect(peak).toBeGreaterThan(0.05);
  expect(keptFiles(pavu)).toHaveLength(2);

  await pavu.process.control('clickNotification', "Couldn't write up Offsite");
  const box = controlCenter(pavu);
  // The first retry request fails, so one click shows the error and the second starts the write-up
  // again, for which the recording is sent once more with the same bytes.
  cloud.traffic.fail('POST /meetings/*/retry', 500, { message: 'Down', times: 1 });
  await pavu.click(box.getByRole('button', { name: 'Try again' }));
  await expect.poll(() => notifications(pavu)).toContain("Meeting notes: Couldn't try again: Down");
  await pavu.click(box.getByRole('button', { name: 'Try again' }));
  await pavu.waitForLog('Pavu said: the notes for offsite are ready. you need to book the lake house.');
  expect(await notifications(pavu)).toContain('Offsite notes are ready: 1 task for you: Book the lake house');
  expect(await meetings.uploads[1]?.audio.bytes()).toEqual(await first?.audio.bytes());
  expect(keptFiles(pavu)).toEqual([]);

  await box.getByRole('navigation', { name: 'Meetings' }).getByRole('button', { name: 'Offsite' }).click();
  await expect(box.getByRole('region', { name: 'Your tasks' })).toContainText('Book the lake house');
  await box.getByRole('button', { name: 'Noor?' }).click();
  await expect(box.getByRole('region', { name: "Others' tasks" })).toContainText('Waiting on Noor: Get a price');
  await box.getByRole('button', { name: 'View transcript' }).click();
  // The wording is the cloud's, not what was spoken: 'Noor' is missing from the sentence spoken
  // above. The name stands as the speaker here after the click on 'Noor?'.
  await expect(box.getByRole('region', { name: 'Transcript' }).getByRole('listitem')).toHaveText([
    /You: The lake house is free that week, Noor. I'll book it tomorrow.$/,
    /Noor: Good./,
  ]);
});

test('a meeting outlasts its microphone, its system audio and a crash, and so does Whisper', async ({
  pavu,
  cloud,
}) => {
  needs('speech');
  const meetings = Object.assign(cloud.stateOf(cloudMeetings), { processingMs: 0 });
  const heard = cloud.stateOf(recognizer);
  const devices = await CaptureDevices.of(pavu);
  const recordedBytes = () =>
    keptFiles(pavu)
      .filter((name) => name.endsWith('.webm'))
      .map((name) => statSync(pavu.profile.path(`meeting-recordings/${name}`)).size)[0];
  await pavu.send({ type: 'startMeetingNotes', title: 'Offsite' });
  await pavu.send({ type: 'startWhisper' });
  await pavu.waitForState(
    ({ meetings, whisper }) => meetings.recording.phase === 'recording' && whisper.phase === 'on',
  );

  await test.step('the default microphone takes over, and the loss of the far side shows', async () => {
    await devices.unplug('microphone');
    await devices.unplug('system');
    await pavu.waitForLog('Meeting recording: going on');
    await pavu.waitForLog('Call listening: going on');
    heard.script.push('The lake house is free.');
    await pavu.speak('The lake house is free that week.');
    await expect(pavu.overlay.getByTitle('Only your side is being recorded')).toBeAttached();
    const { whisper } = await pavu.waitForState(({ whisper }) => whisper.listening.recentSegments.length > 0);
    expect(whisper.listening).toMatchObject({ isSystemAudioCaptured: false, recentSegments: [{ speaker: 'you' }] });
  });

  await test.step('after a kill, the next start sends what is on disk', async () => {
    // The right side is read once, now, so the poll waits for the file to grow beyond its present
    // size. Sound from after the unplugging is thereby on disk before the kill.
    await expect.poll(recordedBytes).toBeGreaterThan(recordedBytes() ?? 0);
    await pavu.process.kill();
    await pavu.restart();
    await pavu.waitForLog('Pavu said: the notes for offsite are ready.');
    // toMatchObject compares array lengths, so the recording was sent exactly once.
    expect(meetings.uploads).toMatchObject([{ title: 'Offsite', isSystemAudioCaptured: false }]);
    const { seconds, peak } = await soundOf(pavu, meetings.uploads[0]);
    // What the app claimed as the duration has to agree with the decoded sound to within a second,
    // although the kill cut the recording off.
    expect(Math.abs(seconds - (meetings.uploads[0]?.durationSeconds ?? 0))).toBeLessThan(1);
    expect(peak).toBeGreaterThan(0.05);
    expect(keptFiles(pavu)).toEqual([]);
  });

  await test.step('without any microphone both stop and say so, and what was heard is sent', async () => {
    const devices = await CaptureDevices.of(pavu);
    await pavu.send({ type: 'startMeetingNotes', title: 'Retro' });
    await pavu.send({ type: 'startWhisper' });
    await pavu.waitForState(({ meetings, whisper }) => meetings.recording.startedAt && whisper.phase === 'on');
    await expect.poll(recordedBytes).toBeGreaterThan(0);
    await devices.unplug('microphone', { isLastMicrophone: true });
    const failure = "Couldn't start the microphone: NotFoundError: Requested device not found";
    const state = await pavu.waitForState(
      ({ meetings, whisper }) => meetings.recording.phase === 'idle' && whisper.phase === 'off',
    );
    expect([state.meetings.recording.error, state.whisper.listening.error]).toEqual([failure, failure]);
    expect((await soundOf(pavu, meetings.uploads[1])).seconds).toBeGreaterThan(5);
  });
});

test('a task is added by voice, edited in its row and completed; a cloud failure shows as one', async ({
  startPavu,
  cloud,
}) => {
  const list = Object.assign(cloud.stateOf(cloudTasks), { tasks: [] });
  const pavu = await startPavu();
  await pavu.ask('remind me to water the plants');

  const box = await openControlCenter(pavu, 'Tasks');
  const row = box.getByRole('listitem');
  const titleField = row.getByRole('textbox');
  await row.getByRole('button', { name: 'Water the plants' }).click();
  // Escape has to drop this text: the row is found by its old title right after.
  await titleField.fill('Never mind');
  await titleField.press('Escape');
  await row.getByRole('button', { name: 'Water the plants' }).click();
  await titleField.fill('Water the ferns');
  await titleField.press('Enter');
  await row.getByRole('button', { name: 'Add date' }).click();
  await row.getByRole('button', { name: 'Today' }).click();
  await box.getByRole('region', { name: 'Today' }).getByRole('checkbox').click();
  await expect(box.getByText('Nothing due today.')).toBeVisible();
  expect(list.tasks).toMatchObject([{ title: 'Water the ferns', status: 'done', source: 'voice' }]);
  // Title, date and completion make three; the edit left with Escape sent nothing.
  expect(cloud.traffic.received('PATCH /tasks/*')).toHaveLength(3);

  const addField = box.getByRole('textbox', { name: 'Add a task' });
  await addField.fill('x'.repeat(301));
  await addField.press('Enter');
  await expect(box.getByRole('alert')).toContainText('too long');
  await expect(addField).toHaveValue('x'.repeat(301));

  // Holds the answer back, so that the user can already be typing 'Buy stamps' when the first task
  // is refused. The alert must then name the refused task, as the field shows another.
  const refusal = Promise.withResolvers<Response>();
  cloud.traffic.intercept('POST /tasks', () => refusal.promise, { times: 1 });
  await addField.fill('Call the bank');
  await addField.press('Enter');
  await addField.fill('Buy stamps');
  refusal.resolve(new Refusal(403, 'FULL', 'Your list is full.').toResponse());
  await expect(box.getByRole('alert')).toHaveText('"Call the bank" was not added: Your list is full.');
  // Adds 'Buy stamps' and empties the field, into which the refused title returns; with it back in
  // view the alert no longer has to quote it.
  await addField.press('Enter');
  await expect(addField).toHaveValue('Call the bank');
  await expect(box.getByRole('alert')).toHaveText('Not added: Your list is full.');
  // After a 504 the app can't know whether the cloud stored the task, hence the wording 'may not'.
  cloud.traffic.fail('POST /tasks', 504, { times: 1 });
  await addField.press('Enter');
  await expect(box.getByRole('alert')).toHaveText("May not have been added: Couldn't reach Pavu Cloud.");
  await addField.press('Enter');
  // These are 'Buy stamps' and 'Call the bank'; the finished ferns are no longer listed.
  await expect(row).toHaveCount(2);
  await expect(addField).toHaveValue('');
  await expect(box.getByRole('alert')).toHaveCount(0);

  cloud.traffic.cutOff('GET /tasks');
  await box.getByRole('button', { name: 'Overdue' }).click();
  await expect(box.getByRole('main').getByRole('status')).toHaveText("Couldn't reach Pavu Cloud.");

  await pavu.display().keyboard.press('Escape');
  await expect(box).toBeHidden();
});

test('a due date is typed over digit by digit, and saved only when it is confirmed', async ({ startPavu, cloud }) => {
  cloud.stateOf(cloudTasks).tasks = [makeTask({ title: 'Pay the rent', dueDate: '2020-10-10' })];
  const pavu = await startPavu();
  const row = (await openControlCenter(pavu, 'Tasks')).getByRole('listitem');
  await row.getByRole('button', { name: '2020' }).click();
  const dateField = row.getByLabel('Pick a date');
  // The day and the month get the same digits, whichever of them the locale puts first.
  await dateField.pressSequentially('1111');
  await dateField.press('Enter');
  // An exact list of one: a half-typed date such as 2020-11-10, saved before Enter, would show as
  // a further entry.
  await expect
    .poll(() => cloud.traffic.received('PATCH /tasks/*').map(({ body }) => body))
    .toEqual([{ dueDate: '2020-11-11' }]);
});

test('a reminder fires once, also when it fell due during sleep', async ({ startPavu, cloud }) => {
  const { tasks } = cloud.stateOf(cloudTasks);
  const pavu = await startPavu();
  await pavu.send({ type: 'addTask', title: 'Stretch', remindAt: new Date(Date.now() + 1000).toISOString() });
  await pavu.waitForLog("Pavu said: it's time to stretch.");

  // Put into the cloud behind the app's back and an hour overdue, as if it fell due while the
  // machine slept.
  tasks.push(makeTask({ title: 'Feed the cat', remindAt: new Date(Date.now() - hourMs).toISOString() }));
  await pavu.process.control('emitPowerEvent', 'resume');
  // Waking brings two events, and the exact list below shows that the pair fires the reminder
  // once.
  await pavu.process.control('emitPowerEvent', 'unlock-screen');
  await pavu.waitForLog("Pavu said: it's time to feed the cat.");
  expect(await notifications(pavu)).toEqual(['Stretch: Reminder', 'Feed the cat: Reminder']);
  expect(cloud.traffic.received('PATCH /tasks/*')).toHaveLength(2);
});

test('the voice print is recorded during onboarding, and deleted in the settings', async ({ startPavu, cloud }) => {
  needs('speech');
  // Triples the timeout, as the voice is recorded twice, in the onboarding and in the settings.
  test.slow();
  const phrase = 'Hey Pavu, can you hear me?';
  const settings = { onboardingResumeStep: stepBeforeMicCheck, hasScreenContentPermission: true };
  const pavu = await startPavu({ isFresh: true, isSignedIn: true, settings });
  const page = pavu.window('onboarding').getByRole('main');
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

  // The check listens for twelve seconds only, so it starts when the models are in place.
  await replaceModels(pavu, { transcript: phrase });
  await pavu.window('onboarding').getByRole('button', { name: 'Continue', exact: true }).click();
  await page.getByText('Go ahead, Pavu is listening').waitFor();
  await pavu.speak(phrase);
  await press('Start');
  await press('Record');
  await expect(page.getByText('Keep going…')).toBeVisible();
  await pavu.speak('Hi Pavu, this is my voice.');
  // It takes fifteen seconds of real sound to enable this.
  await press('Done');
  await expect(page.getByText("Got it. Pavu will know it's you in meetings.")).toBeVisible();
  expect(cloud.stateOf(voiceProfile).isEnrolled).toBe(true);
  await press('Continue');
  await pavu.window('onboarding').getByRole('button', { name: 'Skip the tour and just wake Pavu' }).click();

  const box = await openSettingsSection(pavu, 'Meetings');
  await box.getByRole('button', { name: 'Delete voice' }).click();
  await box.getByRole('button', { name: 'Delete it?' }).click();
  await box.getByRole('button', { name: 'Teach Pavu your voice' }).click();
  await box.getByRole('button', { name: 'Record', exact: true }).click();
  await expect(box.getByText('Keep going…')).toBeVisible();
  await pavu.speak('Hi Pavu, this is my voice.');
  // Playwright waits for the button to be enabled, which covers the time the recording needs.
  await box.getByRole('button', { name: 'Done', exact: true }).click();
  await box.getByText("Got it. Pavu will know it's you in meetings.").waitFor();
  await box.getByRole('button', { name: 'Close', exact: true }).click();
  await expect(box.getByText('Pavu knows your voice')).toBeVisible();
});
