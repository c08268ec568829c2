/*
 * Drives the dictation manager through whole presses of the shortcut, with a fake desktop, audio
 * page and recognizer and a clock that the tests move by hand. A test presses, lets the page hear
 * sound at a level for a number of chunks, releases, and then plays the recognizer's part through
 * the session's callbacks. What it checks is which words are submitted, which signs the user gets,
 * and that the microphone and the state are back at rest afterwards.
 */
import { installFakeAudioPage } from '@dev/testing/fakes/fakeAudioPage';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { fakeRecognizer } from '@dev/testing/fakes/fakeRecognizer';
import { afterEach, expect, test, vi } from 'vitest';
import { ZerirDictationManager } from './dictationManager';

// setUp installs fake timers in each test, and they would otherwise leak into the next one.
afterEach(() => vi.useRealTimers());

function setUp() {
  vi.useFakeTimers();
  const fake = installFakeDesktop({ os: 'darwin' });
  const page = installFakeAudioPage();
  const recognizer = fakeRecognizer();
  const onSilent = vi.fn();
  const manager = new ZerirDictationManager().on('microphoneSilent', onSilent);
  // Only the opening of a session is replaced. The provider itself is the one the manager made,
  // which lets a test restore the real opening.
  const openSession = vi
    .spyOn(manager.transcriptionProvider, 'startStreamingSession')
    .mockImplementation(recognizer.startStreamingSession);
  const submit = vi.fn();
  const whileHeld = { onTranscriptUpdate: vi.fn(), onUtteranceSettled: vi.fn() };
  const press = () => manager.startPushToTalkFromKeyboardShortcut(submit, whileHeld);
  const release = () => manager.stopPushToTalkFromKeyboardShortcut();
  return { fake, page, recognizer, manager, openSession, submit, whileHeld, onSilent, press, release };
}

test('a press gives one transcript, before the state returns to idle', async () => {
  const { page, recognizer, manager, submit, whileHeld, press, release } = setUp();
  // Runs inside the submit call, so it fails if the state went idle before the words were handed
  // over.
  submit.mockImplementation(() => expect(manager.getState().isFinalizingTranscript).toBe(true));
  await press();
  // The second press finds a dictation in progress and returns, which is why one startMicrophone
  // is expected below.
  await press();
  const { callbacks } = recognizer.session();
  page.hear(0.2, 2);
  page.emit({ type: 'microphoneLevel', level: 0.4 });
  expect(manager.getState()).toMatchObject({ isRecordingFromKeyboardShortcut: true, currentAudioPowerLevel: 0.4 });
  callbacks.onUtteranceSettled?.('open');
  release();
  // The key is up by now, so this utterance does not reach whileHeld. The final words that follow
  // are trimmed and submitted, and 'again' finds no current dictation.
  callbacks.onUtteranceSettled?.('open my');
  callbacks.onFinalTranscriptReady(' open my mail ', 0.9);
  callbacks.onFinalTranscriptReady('again');

  expect(whileHeld.onUtteranceSettled.mock.calls).toEqual([['open', null]]);
  expect(submit.mock.calls).toEqual([['open my mail', 0.9]]);
  expect(page.commands.map(({ type }) => type)).toEqual(['startMicrophone', 'stopMicrophone']);
  expect(manager.isDictationInProgress).toBe(false);
  // The fallback timer armed at release must be stopped by the final words, or it would go off in
  // a later press.
  expect(vi.getTimerCount()).toBe(0);
});

// The recognizer returns the same words in each row, so the peak alone decides. At 0 the user is
// told of the silent microphone, at 0.003 the words are dropped without a sign, and at 0.0041 they
// are submitted.
test.each([
  { level: 0, isSubmitted: false, isSilent: true },
  { level: 0.003, isSubmitted: false, isSilent: false },
  { level: 0.0041, isSubmitted: true, isSilent: false },
])('a recording that peaks at $level', async ({ level, isSubmitted, isSilent }) => {
  const { page, recognizer, submit, onSilent, press, release } = setUp();
  await press();
  page.hear(level, 3);
  release();
  recognizer.session().callbacks.onFinalTranscriptReady('thank you');
  expect(submit).toHaveBeenCalledTimes(Number(isSubmitted));
  expect(onSilent).toHaveBeenCalledTimes(Number(isSilent));
});

// `sound` is a level and a number of chunks. The quiet 3000 ms press at 0.006 tells nothing when
// the recognizer answers with no words, because finish asks for hasSpeech, yet tells 'not heard'
// on an error, because tellOfFailure asks for isMeantAsQuestion.
test.each([
  { sound: [0, 0], heldMs: 150, end: 'no words', told: [] },
  { sound: [0, 0], heldMs: 1000, end: 'no words', told: ['silent'] },
  { sound: [0, 2], heldMs: 300, end: 'an error', told: ['silent'] },
  { sound: [0.006, 30], heldMs: 3000, end: 'no words', told: [] },
  { sound: [0.006, 2], heldMs: 200, end: 'an error', told: [] },
  { sound: [0.006, 30], heldMs: 3000, end: 'an error', told: ['not heard'] },
  { sound: [0.2, 2], heldMs: 300, end: 'no words', told: [] },
  { sound: [0.2, 5], heldMs: 500, end: 'no words', told: ['not heard'] },
  { sound: [0.2, 5], heldMs: 500, end: 'an error', told: ['not heard'] },
  { sound: [0.2, 5], heldMs: 500, end: 'no answer', told: ['not heard'] },
  { sound: [0, 0], heldMs: 2000, end: 'no microphone', told: ['silent'] },
  { sound: [0.2, 5], heldMs: 2000, end: 'no microphone', told: ['not heard'] },
  { sound: [0, 0], heldMs: 150, end: 'no microphone', told: [] },
] as const)('a press of $heldMs ms with $sound and $end tells: $told', async ({ sound, heldMs, end, told }) => {
  const { page, recognizer, manager, press, release } = setUp();
  const signs: string[] = [];
  manager.on('microphoneSilent', () => signs.push('silent')).on('notHeard', () => signs.push('not heard'));
  await press();
  page.hear(sound[0], sound[1]);
  if (end === 'no microphone') page.emit({ type: 'microphoneError', message: 'none' });
  vi.advanceTimersByTime(heldMs);
  // Even a microphone that has already failed is not reported until the key is up.
  expect(signs).toEqual([]);

  release();
  if (end === 'no words') recognizer.session().callbacks.onFinalTranscriptReady('');
  if (end === 'an error') recognizer.session().callbacks.onError(new Error('down'));
  // For 'no answer' this is what ends the press: the fallback timer runs out with no words to fall
  // back on.
  vi.runAllTimers();
  expect(signs).toEqual(told);
});

test('an answer that OpenAI is slow to give is still waited for', async () => {
  // Has to precede setUp, because the manager makes its provider while it is being constructed.
  vi.stubEnv('PAVU_TRANSCRIPTION_PROVIDER', 'openai').stubEnv('OPENAI_API_KEY', 'a-key');
  const { page, openSession, submit, press, release } = setUp();
  openSession.mockRestore();
  const answer = Promise.withResolvers<Response>();
  vi.spyOn(globalThis, 'fetch').mockReturnValue(answer.promise);
  await press();
  page.hear(0.2, 3);
  release();
  // Just short of 45 s the dictation must still be waiting, although no words have come yet.
  vi.advanceTimersByTime(44_900);
  // The polling below needs real time to pass, which the fake clock would hold still.
  vi.useRealTimers();
  answer.resolve(Response.json({ text: 'open my mail' }));
  await expect.poll(() => submit).toHaveBeenCalledWith('open my mail', null);
});

test.each([2.4, 30])(
  'the words so far count after %d s, a delay that may grow after the key is up',
  async (seconds) => {
    const { page, recognizer, submit, press, release } = setUp();
    await press();
    page.hear(0.2, 1);
    recognizer.session().callbacks.onTranscriptUpdate?.('open my');
    release();
    vi.advanceTimersByTime(1000);
    // The delay changes while the timer is already running. For 30 the clock then moves 28,999 ms
    // on top of the first 1000, so 29,999 ms have passed with nothing submitted, and the last
    // millisecond brings the words.
    recognizer.session().finalTranscriptFallbackDelaySeconds = seconds;
    vi.advanceTimersByTime(seconds * 1000 - 1001);
    expect(submit).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    expect(submit).toHaveBeenCalledWith('open my', null);
  },
);

// Words so far are whole only if no speech may be missing from them. Speech after them rules that
// out, and so does speech right before them, as in the third row, since words arrive later than
// the sound they stand for.
test.each([
  { before: 0.001, after: 0.001, isWhole: true },
  { before: 0.001, after: 0.2, isWhole: false },
  { before: 0.2, after: 0.001, isWhole: false },
])('with no final words, those that came between $before and $after count: $isWhole', async (sound) => {
  const { page, recognizer, manager, submit, press, release } = setUp();
  const onNotHeard = vi.fn();
  manager.on('notHeard', onNotHeard);
  await press();
  const { callbacks } = recognizer.session();
  page.hear(0.2, 5);
  page.hear(sound.before, 3);
  callbacks.onTranscriptUpdate?.('delete my mail');
  page.hear(sound.after, 3);
  page.hear(0.001, 3);
  // The same text again brings no new words, so it must not make the speech before it count as
  // covered.
  callbacks.onTranscriptUpdate?.('delete my mail');
  release();
  vi.runAllTimers();
  expect(submit).toHaveBeenCalledTimes(Number(sound.isWhole));
  expect(onNotHeard).toHaveBeenCalledTimes(Number(!sound.isWhole));
});

test('sound heard while the session opens is handed over, and the wait starts only then', async () => {
  const { page, recognizer, manager, openSession, press, release } = setUp();
  const opening = Promise.withResolvers<void>();
  openSession.mockImplementation((callbacks) =>
    opening.promise.then(() => recognizer.startStreamingSession(callbacks)),
  );
  const pressed = press();
  // Lets the awaited permission go through, so that the microphone is started before the sound
  // arrives.
  await vi.advanceTimersByTimeAsync(0);
  page.hear(0.2, 3);
  release();
  // No fallback timer may run yet. If the wait counted from the release, these 5 s would have
  // ended the dictation before its session opened.
  vi.advanceTimersByTime(5000);
  opening.resolve();
  await pressed;

  expect(recognizer.session().chunks).toHaveLength(3);
  expect(recognizer.session().requestFinalTranscript).toHaveBeenCalledOnce();
  expect(manager.isDictationInProgress).toBe(true);
  vi.advanceTimersByTime(2400);
  expect(manager.isDictationInProgress).toBe(false);
});

// Both presses wait for the same answer. The release cancels the first while it has no session, so
// when the answer comes only the second is still current and starts the microphone.
test('a press that ended during the permission prompt records nothing and leaves the next one alone', async () => {
  const { fake, page, manager, press, release } = setUp();
  const answer = Promise.withResolvers<boolean>();
  fake.permissions.mediaAccessStatus.mockReturnValue('not-determined');
  fake.permissions.askForMicrophone.mockReturnValue(answer.promise);
  const abandoned = press();
  release();
  const next = press();
  answer.resolve(true);
  await Promise.all([abandoned, next]);
  expect(page.commands.map(({ type }) => type)).toEqual(['startMicrophone']);
  expect(manager.getState().isRecordingFromKeyboardShortcut).toBe(true);
});

test('without the permission the user is taken to the setting', async () => {
  const { fake, page, manager, press } = setUp();
  fake.permissions.mediaAccessStatus.mockReturnValue('denied');
  await press();
  expect(fake.links.openExternal).toHaveBeenCalledWith(expect.stringContaining('Privacy_Microphone'));
  // The microphone must not be started at all, not merely stopped again.
  expect(page.commands).toEqual([]);
  expect(manager.isDictationInProgress).toBe(false);
});

test.each([
  { failure: 'the recognizer fails after the key is up', isSubmitted: true },
  { failure: 'the recognizer fails while the key is held', isSubmitted: false },
  { failure: 'the microphone fails', isSubmitted: false },
])('when $failure, the words heard are submitted: $isSubmitted', async ({ failure, isSubmitted }) => {
  const { page, recognizer, manager, submit, press, release } = setUp();
  await press();
  page.hear(0.2, 1);
  recognizer.session().callbacks.onTranscriptUpdate?.('open my mail');
  // The key goes up before the failure only in the row whose words are submitted, so the flag
  // serves as both the setup and the expectation.
  if (isSubmitted) release();
  if (failure.includes('microphone')) page.emit({ type: 'microphoneError', message: 'gone' });
  else recognizer.session().callbacks.onError(new Error('broken'));
  expect(submit).toHaveBeenCalledTimes(Number(isSubmitted));
  // Releasing the key and ending the dictation both stop the microphone, but the page should be
  // told once.
  expect(page.commandsOf('stopMicrophone')).toHaveLength(1);
  expect(manager.isDictationInProgress).toBe(false);
});

test.each([
  { when: 'while the key is held', isSubmitted: false },
  { when: 'after the key is up', isSubmitted: true },
])('when the audio page crashes $when, the words still count: $isSubmitted', async ({ isSubmitted }) => {
  const { page, recognizer, manager, submit, press, release } = setUp();
  await press();
  page.hear(0.2, 1);
  // After the release the recognizer already has all the sound, so the crash is ignored and the
  // final words still count. With the key held, the crash ends the dictation and the words come
  // too late.
  if (isSubmitted) release();
  page.crash();
  page.finishLoading();
  recognizer.session().callbacks.onFinalTranscriptReady('open my mail');
  expect(submit).toHaveBeenCalledTimes(Number(isSubmitted));
  // The reloaded page must not be asked to open the microphone again for a press that is over.
  expect(page.commandsOf('startMicrophone')).toHaveLength(1);
  expect(manager.isDictationInProgress).toBe(false);
});

test('a session that cannot be opened closes the microphone', async () => {
  const { page, manager, openSession, press } = setUp();
  // The rejection surfaces while record awaits the session, when the microphone is already
  // running.
  openSession.mockRejectedValue(new Error('no recognizer'));
  await press();
  expect(page.commands.at(-1)).toEqual({ type: 'stopMicrophone' });
  expect(manager.isDictationInProgress).toBe(false);
});
