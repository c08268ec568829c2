/*
 * Tests the speech player against a fake speaker and a fake clock. The speaker records when each
 * sound is due to start and which samples it has, and the player's events are collected in order.
 * Time moves only through `pass`, so the expected milliseconds are exact.
 */
import type { AudioEvent } from '@common/voice/audioProtocol';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SynthesizedSpeech } from '../models/modelContracts';
import { SpeechPlayer } from './speechPlayer';

/**
 * `vi.mock` is lifted above the other statements, so the list its factory uses has to be hoisted
 * as well.
 */
const scheduled = vi.hoisted((): { startMs: number; samples: Float32Array }[] => []);

vi.mock('./speaker', () => ({
  Speaker: class {
    get now() {
      // The playback clock follows the faked `Date`, which keeps it in step with the timers.
      return Date.now() / 1000;
    }
    resume = async () => {};
    silence = () => {};
    decode = () => Promise.reject(new Error('not audio'));
    soundOf = (samples: Float32Array, sampleRate: number) => ({ samples, duration: samples.length / sampleRate });
    playBuffer({ samples, duration }: { samples: Float32Array; duration: number }, startTime = this.now) {
      scheduled.push({ startMs: Math.round(startTime * 1000), samples });
      // Resolves when the sound would have ended, counting any wait before its start.
      return new Promise((resolve) => setTimeout(resolve, (startTime + duration - this.now) * 1000));
    }
  },
}));

// At this rate a sample lasts a millisecond.
const sampleRate = 1000;
/**
 * Two bytes per sample, and one sample per millisecond.
 */
const pcm = (durationMs: number) => new Uint8Array(durationMs * 2);
const pass = (durationMs: number) => vi.advanceTimersByTimeAsync(durationMs);
const synthesize = vi.fn<(text: string, voiceId: string) => Promise<SynthesizedSpeech>>();
const started = (utteranceId: number, durationMs?: number) => ({ type: 'speechStarted', utteranceId, durationMs });
const ended = (utteranceId: number) => ({ type: 'speechEnded', utteranceId });
const drained = (lastUtteranceId: number) => ({ type: 'speechQueueDrained', lastUtteranceId });
let events: AudioEvent[];
let player: SpeechPlayer;

function beginStream(utteranceId: number, fallbackText = ''): void {
  player.beginStream(utteranceId, { sampleRate, fallbackText, voiceId: 'bf_emma' });
}

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  // Emptied in place, because the mocked speaker holds on to this same array.
  scheduled.length = 0;
  events = [];
  synthesize.mockReset().mockResolvedValue({ samples: new Float32Array(500), sampleRate });
  player = new SpeechPlayer((event) => events.push(event), synthesize);
});
afterEach(() => vi.useRealTimers());

test('a stream gathers before it starts, plays back to back, and gathers again after running dry', async () => {
  beginStream(1);
  for (const [durationMs, pauseMs] of [
    [119, 100],
    [1, 50],
    [80, 350],
    [10, 100],
    [110, 400],
    [10, 400],
  ] as const) {
    player.appendToStream(1, pcm(durationMs));
    await pass(pauseMs);
  }
  // The 119 ms wait until 1 ms more makes 120 at time 100, and both are scheduled from 120. The 80
  // ms follow at 240 and run out at 320. The 10 ms that come at 500 wait for the 110 at 600 and
  // start at 620. The last 10 ms come at 1000 and, with nothing after them, still start at 1320.
  expect(scheduled.map(({ startMs }) => startMs)).toEqual([120, 239, 240, 620, 630, 1320]);
  player.endStream(1, false);
  await pass(0);
  expect(events).toEqual([started(1), ended(1), drained(1)]);
});

test('a sample that the network cut in two is put together again', async () => {
  beginStream(1);
  player.appendToStream(1, Uint8Array.of(0, 0x40, 0));
  player.appendToStream(1, Uint8Array.of(0xc0));
  player.endStream(1, false);
  // Arrives after the end of the stream, so its five samples must not show up below.
  player.appendToStream(1, pcm(5));
  await pass(100);
  // The joined little-endian samples are 0x4000 and 0xC000, or 16384 and -16384, which divided by
  // 32768 give 0.5 and -0.5.
  expect(scheduled.flatMap(({ samples }) => [...samples])).toEqual([0.5, -0.5]);
  expect(events[0]).toEqual(started(1, 2));
});

test('what cannot sound is skipped, and a stream that failed in silence is spoken on the device', async () => {
  synthesize.mockRejectedValueOnce(new Error('offline'));
  player.enqueueEncodedSpeech(1, pcm(1));
  player.enqueueKokoroSpeech(2, 'lost', 'bf_emma');
  beginStream(3, 'not needed');
  // This stream is silent too, but it did not fail, so its fallback text is not spoken.
  player.endStream(3, false);
  beginStream(4, 'fallback');
  player.endStream(4, true);
  await pass(1000);
  expect(synthesize.mock.calls.map(([text]) => text)).toEqual(['lost', 'fallback']);
  expect(events).toEqual([
    { type: 'voiceError', message: "Couldn't decode speech audio: not audio" },
    { type: 'voiceError', message: 'offline' },
    ...[started(4, 500), ended(4), drained(4)],
  ]);
});

test('held speech is synthesized but waits for the release', async () => {
  player.hold();
  player.enqueueKokoroSpeech(1, 'one', 'bf_emma');
  player.enqueueKokoroSpeech(2, 'two', 'bf_emma');
  await pass(2000);
  // Both texts are synthesized during the hold, yet no event is sent.
  expect([synthesize.mock.calls.length, events]).toEqual([2, []]);
  player.release();
  await pass(1000);
  expect(events).toEqual([started(1, 500), ended(1), started(2, 500), ended(2), drained(2)]);
});

test('a stop drops everything, and new speech does not wait for a voice that is still loading', async () => {
  // This synthesis never settles, so the second utterance can play only if the stop lets go of the
  // first.
  synthesize.mockReturnValue(new Promise(() => {}));
  player.enqueueKokoroSpeech(1, 'slow', 'bf_emma');
  await pass(10);
  player.hold();
  player.stop();
  beginStream(2);
  player.appendToStream(2, pcm(200));
  await pass(50);
  player.appendToStream(2, pcm(200));
  player.stop();
  await pass(1000);
  // Utterance 1 never sounded, so it has no start, and a stopped utterance gets no `speechEnded`.
  // Stream 2 starts without a release, so the stop also lifted the hold.
  expect(events).toEqual([drained(1), started(2), drained(2)]);
  // The second 200 ms were appended just before the stop and never reach the speaker.
  expect(scheduled).toHaveLength(1);
});
