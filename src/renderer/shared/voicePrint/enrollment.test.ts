/*
 * Drives an `Enrollment` through whole recordings with a mocked recorder, a stubbed bridge and
 * fake timers. The cases cover the checks on the samples, the automatic finish and a reset that
 * overtakes the opening of the microphone.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Enrollment } from './enrollment';
import { startVoiceRecorder } from './voiceRecorder';

vi.mock('./voiceRecorder');
const enrollVoice = vi.fn();

function microphoneHearing(seconds: number, level: number) {
  // A constant signal has its own level as root mean square, so `level` can be set right against
  // the silence limit. The length check divides by `captureSampleRate`, so the rate here has to
  // agree with it.
  const recorder = { stop: () => new Float32Array(seconds * 16_000).fill(level), cancel: vi.fn() };
  vi.mocked(startVoiceRecorder).mockResolvedValue(recorder);
  return recorder;
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('pavu', {
    enrollVoice: enrollVoice.mockReset().mockResolvedValue({ isEnrolled: true, message: null }),
  });
});
afterEach(() => void vi.useRealTimers());

// The limit is 14.5 seconds, the minimum less the grace: 14.4 fails and 14.6 passes. No time
// passes between start and finish, as the samples are judged and not the clock.
it.each([
  [14.4, 0.1, 'failed', expect.stringContaining('a little short')],
  [20, 0.003, 'failed', expect.stringContaining("couldn't hear you")],
  [14.6, 0.1, 'enrolled', null],
])('judges %f seconds at level %f as %s', async (seconds, level, phase, message) => {
  microphoneHearing(seconds, level);
  const enrollment = new Enrollment();
  await enrollment.start(null);
  await enrollment.finish();
  expect(enrollment.view.getState()).toMatchObject({ phase, message });
  expect(enrollVoice).toHaveBeenCalledTimes(phase === 'enrolled' ? 1 : 0);
});

it('finishes by itself after 45 seconds, and shows what the cloud objects', async () => {
  microphoneHearing(45, 0.1);
  enrollVoice.mockResolvedValue({ isEnrolled: false, message: 'Too noisy.' });
  const enrollment = new Enrollment();
  await enrollment.start(null);
  // Ticks come every 90 ms, so the extra 100 ms leave room for one past the 45-second mark. The
  // async form also lets the bridge's answer settle.
  await vi.advanceTimersByTimeAsync(45_100);
  expect(enrollment.view.getState()).toMatchObject({ phase: 'failed', message: 'Too noisy.' });
  // The ticker must be gone, or it would go on calling `finish`.
  expect(vi.getTimerCount()).toBe(0);
});

it('closes a microphone that opens after the user has left', async () => {
  const recorder = microphoneHearing(0, 0);
  const enrollment = new Enrollment();
  const started = enrollment.start(null);
  // Falls between the call to `start` and the opening of the recorder, so the recorder arrives for
  // an attempt that is already over.
  enrollment.reset();
  await started;
  expect(recorder.cancel).toHaveBeenCalledOnce();
  expect(enrollment.view.getState().phase).toBe('ready');
});
