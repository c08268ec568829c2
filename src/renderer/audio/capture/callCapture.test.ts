/*
 * Drives a whole call capture over fake devices and compares the events it sends with those
 * expected. The cases centre on timing: starts and stops that overlap, devices that open late, and
 * a microphone that ends. Each ends by checking that no stream is left open.
 */
import type { AudioEvent } from '@common/voice/audioProtocol';
import { installFakeCaptureDevices } from '@dev/testing/fakes/fakeCaptureDevices';
import { afterEach, expect, test, vi } from 'vitest';
import { CallCapture } from './callCapture';

afterEach(() => vi.useRealTimers());

function setUp() {
  const devices = installFakeCaptureDevices(['Yeti']);
  const events: AudioEvent[] = [];
  return { devices, events, call: new CallCapture((event) => events.push(event)) };
}

test('both sides flow in whole chunks, and a second start is refused', async () => {
  const { devices, events, call } = setUp();
  await call.start(null);
  await call.start(null);
  // At 128 samples a block, 14 blocks are 1792 samples a side: one chunk of 1600, and 192 that the
  // stop drops.
  devices.play(0.2, 14);
  await call.stop();
  expect(events).toMatchObject([
    { type: 'callListeningStarted', isSystemAudioCaptured: true },
    { type: 'callListeningError', message: 'Already listening to a call' },
    { type: 'callAudioChunk', source: 'you' },
    { type: 'callAudioChunk', source: 'them' },
    { type: 'callListeningStopped' },
  ]);
  expect(devices.stillOpen()).toEqual([]);
});

test('a stop waits for a start that gives up on the system audio, which is closed when it comes late', async () => {
  vi.useFakeTimers();
  const { devices, events, call } = setUp();
  devices.getDisplayMedia.mockReturnValue(
    new Promise((resolve) => setTimeout(() => resolve(devices.openStream('Late')), 9000)),
  );
  void call.start(null);
  // The start has set `pendingStart` before its first await, so this stop already finds it and
  // waits.
  void call.stop();
  // System audio is given up at 8 seconds, so the stream due at 9 finds nobody waiting and has to
  // be closed on arrival.
  await vi.advanceTimersByTimeAsync(8000);
  expect(events).toEqual([
    { type: 'callListeningStarted', isSystemAudioCaptured: false },
    { type: 'callListeningStopped' },
  ]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(devices.stillOpen()).toEqual([]);
});

test('when the second side fails, the first is released', async () => {
  const { devices, events, call } = setUp();
  devices.addModule.mockResolvedValueOnce().mockRejectedValueOnce(new Error('no worklet'));
  await call.start(null);
  expect(events).toEqual([{ type: 'callListeningError', message: "Couldn't listen to the call: Error: no worklet" }]);
  expect(devices.stillOpen()).toEqual([]);
});

test('a start behind a stop that still waits takes over the capture that is opening', async () => {
  const { devices, events, call } = setUp();
  // The second start clears `isStopWaiting`, so the stop returns without releasing anything or
  // sending an event.
  await Promise.all([call.start(null), call.stop(), call.start(null)]);
  expect(events).toEqual([{ type: 'callListeningStarted', isSystemAudioCaptured: true }]);
  expect(devices.stillOpen()).toHaveLength(2);

  await call.stop();
  // Here the last stop sets the flag again. The first stop to wake clears it and releases; the
  // other finds it cleared and returns.
  await Promise.all([call.start(null), call.stop(), call.start(null), call.stop()]);
  expect(devices.stillOpen()).toEqual([]);
});

test.each([
  ['during the call', false],
  ['while the system audio is still opening', true],
])('a microphone that ends %s is replaced by the default one', async (_, isEarly) => {
  const { devices, events, call } = setUp();
  devices.getDisplayMedia.mockImplementation(async () => {
    // The microphone is opened before the system audio, so here it ends before it is watched.
    if (isEarly) devices.unplug('Yeti');
    return devices.openStream('System audio');
  });
  await call.start('Yeti');
  devices.unplug('Yeti');
  await expect.poll(devices.stillOpen).toEqual(['System audio', 'Default - Yeti']);
  devices.unplug('System audio');
  await call.stop();
  expect(events.map(({ type }) => type)).toEqual([
    'callListeningStarted',
    'callSystemAudioEnded',
    'callListeningStopped',
  ]);
  expect(devices.stillOpen()).toEqual([]);
});

test.each(['cannot be opened', 'never opens', 'ends at once'])(
  'listening fails when the next microphone %s',
  async (fault) => {
    vi.useFakeTimers();
    const { devices, events, call } = setUp();
    await call.start('Yeti');
    devices.getUserMedia.mockImplementation(async () => {
      if (fault === 'cannot be opened') throw new Error('no device');
      if (fault === 'never opens') await new Promise(() => {});
      const stream = devices.openStream('Loose');
      // The stream has ended before it is handed over, so it never reaches the 500 ms that would
      // reset the count of tries.
      devices.unplug('Loose');
      return stream;
    });
    devices.unplug('Yeti');
    // The longest case is a device that never opens: three tries of 8 seconds, with waits of 0,
    // 300 and 1000 ms, take 25.3 seconds.
    await vi.advanceTimersByTimeAsync(30_000);
    expect(events.slice(1)).toEqual([
      { type: 'callListeningError', message: expect.stringContaining("Couldn't start the microphone: ") },
    ]);
    expect(devices.stillOpen()).toEqual([]);
  },
);

test('a microphone that is reopened only after the stop is closed again', async () => {
  vi.useFakeTimers();
  const { devices, call } = setUp();
  await call.start('Yeti');
  devices.getUserMedia.mockImplementation(async () => {
    // The stop lands after the reopening has checked `isReleased` for the first time, so it is the
    // second check that closes the stream.
    await call.stop();
    return devices.openStream('Late');
  });
  devices.unplug('Yeti');
  await vi.runAllTimersAsync();
  expect(devices.getUserMedia).toHaveBeenCalledTimes(2);
  expect(devices.stillOpen()).toEqual([]);
});
