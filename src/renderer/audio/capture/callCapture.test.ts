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
  void call.stop();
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
  await Promise.all([call.start(null), call.stop(), call.start(null)]);
  expect(events).toEqual([{ type: 'callListeningStarted', isSystemAudioCaptured: true }]);
  expect(devices.stillOpen()).toHaveLength(2);

  await call.stop();
  await Promise.all([call.start(null), call.stop(), call.start(null), call.stop()]);
  expect(devices.stillOpen()).toEqual([]);
});
