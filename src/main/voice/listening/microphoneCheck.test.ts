/*
 * Drives a real MicrophoneCheck with a fake audio page, desktop and clock. `setUp` starts a check
 * at once, so a test begins with a microphone that was asked for but has not reported that it
 * opened. The chunks, events and waits that follow decide the state, by the limits in the probe,
 * the detector and the watchdog.
 */
import { idleMicCheckState } from '@common/voice/micCheckState';
import { installFakeAudioPage } from '@dev/testing/fakes/fakeAudioPage';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { afterEach, expect, test, vi } from 'vitest';
import { MicrophoneCheck } from './microphoneCheck';

afterEach(() => vi.useRealTimers());

function setUp() {
  vi.useFakeTimers();
  const fake = installFakeDesktop({ os: 'win32' });
  const page = installFakeAudioPage();
  const check = new MicrophoneCheck();
  check.start('Yeti', { isAuto: true });

  /** Says something, and gives the way to answer its transcription. */
  async function speak() {
    page.hear(0.2, 6);
    page.hear(0, 8);
    // No time passes, but pending promises settle, so the transcribe command is out before its id
    // is read.
    await vi.advanceTimersByTimeAsync(0);
    const requestId = page.commandsOf('transcribe').at(-1)?.requestId ?? 0;
    return async (text: string) => {
      page.emit({ type: 'transcriptionResult', requestId, text });
      await vi.advanceTimersByTimeAsync(0);
    };
  }
  return { fake, page, check, speak };
}

// The second phrase has "hi" inside "this" and "nothing", which the word boundaries must not
// match. The third has no Latin letter, so it fails before its transcript is stored.
test.each([
  ['Hey there, can you hear me?', { phase: 'heard', isMatch: true, transcript: 'Hey there, can you hear me?' }],
  ['this is nothing', { phase: 'heard', isMatch: false }],
  ['привет', { phase: 'problem', problem: 'unclear', transcript: null }],
])('after a cough, hearing "%s"', async (text, state) => {
  const { page, check, speak } = setUp();
  page.hear(0.2, 2);
  page.hear(0, 8);
  const answer = await speak();
  expect(check.getState()).toMatchObject({ phase: 'transcribing', level: 0, isSpeechDetected: false });
  // The cough is two loud chunks and eight quiet ones, too short to keep. What is sent is the 6 +
  // 8 = 14 chunks of the speech alone.
  expect(page.commandsOf('transcribe').map(({ pcm16Data }) => pcm16Data.length)).toEqual([14 * 3200]);
  await answer(text);
  expect(check.getState()).toMatchObject(state);
  expect(check.isActive).toBe(false);
});

// The watchdog fires at 3000 ms, its first tick past the 2500 allowed. A level of 0.004 is under
// the faint limit of 0.006; 0.008 is over it, yet under the 0.012 that speech needs.
test.each([
  { level: 0, chunks: 15, waitMs: 0, problem: 'silent' },
  { level: 0, chunks: 0, waitMs: 3000, problem: 'silent' },
  { level: 0.004, chunks: 1, waitMs: 3000, problem: 'error' },
  { level: 0.004, chunks: 120, waitMs: 0, problem: 'too-quiet' },
  { level: 0.008, chunks: 120, waitMs: 0, problem: 'nothing-heard' },
])('$chunks chunks at $level and $waitMs ms without any are "$problem"', ({ level, chunks, waitMs, problem }) => {
  const { page, check } = setUp();
  page.emit({ type: 'microphoneStarted', microphoneLabel: 'Yeti' });
  page.hear(level, chunks);
  vi.advanceTimersByTime(waitMs);
  expect(check.getState()).toMatchObject({
    phase: 'problem',
    problem,
    microphoneLabel: 'Yeti',
    isLevelLow: problem === 'too-quiet',
  });
  expect(page.commands.at(-1)).toEqual({ type: 'stopMicrophone' });
  expect(vi.getTimerCount()).toBe(0);
});

test('a microphone that is slow to open is not called silent, unless it never opens', () => {
  const { page, check } = setUp();
  // Opening at 6000 ms sets the limit to 8500, and the switch at 8000 moves it to 18000. So 14000
  // is in time, and the tick at 18500 fails. This early sound is forgotten at the opening, hence
  // "silent" and not "error".
  page.hear(0.004, 1);
  vi.advanceTimersByTime(6000);
  page.emit({ type: 'microphoneStarted', microphoneLabel: 'Yeti' });
  vi.advanceTimersByTime(2000);
  page.emit({ type: 'microphoneSwitched', fromLabel: 'Yeti', toLabel: 'Shure' });
  vi.advanceTimersByTime(6000);
  expect(check.getState().problem).toBeNull();
  vi.advanceTimersByTime(5000);
  expect(check.getState().problem).toBe('silent');
});

test('a replaced microphone gets its own chance, and the meter follows it', () => {
  const { page, check } = setUp();
  page.hear(0, 14);
  page.emit({ type: 'microphoneSwitched', fromLabel: 'Yeti', toLabel: 'Shure' });
  page.emit({ type: 'microphoneStarted', microphoneLabel: 'Shure' });
  page.hear(0, 14);
  // About -36 dB, halfway between the meter's -60 and -12.
  page.hear(0.0158, 1);
  expect(check.getState()).toMatchObject({
    phase: 'listening',
    switchedFromLabel: 'Yeti',
    microphoneLabel: 'Shure',
    level: expect.closeTo(0.5),
  });
});

test('the last sound of the microphone before does not hide that the next one is silent', () => {
  const { page, check } = setUp();
  check.start('Shure', { isAuto: false });
  // Stands for a late chunk from Yeti. If it counted for Shure, the fifteen zero chunks below
  // would not be silence.
  page.hear(0.01, 1);
  page.emit({ type: 'microphoneStarted', microphoneLabel: 'Shure' });
  page.hear(0, 15);
  expect(check.getState().problem).toBe('silent');
});

test('a missing permission is told apart, before and after the microphone is asked for', () => {
  const { fake, page, check } = setUp();
  page.emit({ type: 'microphoneError', message: 'NotAllowedError: denied' });
  expect(check.getState().problem).toBe('no-permission');
  fake.permissions.mediaAccessStatus.mockReturnValue('denied');
  check.start(null, { isAuto: true });
  expect(check.getState()).toEqual({ ...idleMicCheckState, phase: 'problem', problem: 'no-permission' });
  // The one start is from `setUp`: without permission the page is not asked again.
  expect(page.commandsOf('startMicrophone')).toHaveLength(1);
});

test('the answer for a check that was restarted changes nothing', async () => {
  const { check, speak } = setUp();
  const answer = await speak();
  check.start('Shure', { isAuto: false });
  await answer('hello');
  expect(check.getState()).toEqual({ ...idleMicCheckState, phase: 'starting', microphoneLabel: 'Shure' });
});
