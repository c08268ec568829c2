/*
 * Drives `MeetingCapture` together with `Recording` against fake devices, a fake `MediaRecorder`
 * and a mocked mixer. The tests fire the recorder's handlers or unplug devices by hand, then check
 * which events went out, in what order, and that no device is left open.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { AudioEvent } from '@common/voice/audioProtocol';
import { installFakeCaptureDevices } from '@dev/testing/fakes/fakeCaptureDevices';
import { expect, test, vi } from 'vitest';
import { MeetingCapture } from './meetingCapture';

// A level of 0 never counts as speech, so no `meetingMicActivity` event turns up among the
// expected ones.
vi.mock('./mixingGraph', () => ({ mixSampleRate: 48_000, mixBothSides: () => ({ readMicLevel: () => 0 }) }));

function setUp({ isFormatSupported = true } = {}) {
  const recorders: FakeRecorder[] = [];
  class FakeRecorder {
    static isTypeSupported = () => isFormatSupported;
    ondataavailable = (_: { data: Pick<Blob, 'size' | 'arrayBuffer'> }) => {};
    onerror = (_: { error: Error }) => {};
    onstop = () => {};

    start(): void {
      // Listed on start, so `recorders[0]` is the one whose handlers `Recording` has already set.
      recorders.push(this);
    }

    stop(): void {
      // The last piece comes before `onstop`, the order that `Recording.finish` relies on.
      this.ondataavailable({ data: new Blob([Uint8Array.of(2)]) });
      this.onstop();
    }
  }
  // `Recording` calls `window.setInterval`, and Node has no `window`.
  vi.stubGlobal('MediaRecorder', FakeRecorder).stubGlobal('window', globalThis);
  const events: AudioEvent[] = [];
  const meeting = new MeetingCapture((event) => events.push(event));
  return { devices: installFakeCaptureDevices(['Yeti']), recorders, events, meeting };
}

test('pieces leave in order however slowly they are read, and the stopped event comes last, once', async () => {
  const { devices, recorders, events, meeting } = setUp();
  await meeting.start('one', null);
  // This piece takes 20 ms to read, while the one from `stop` is ready almost at once. Without the
  // send chain, 2 would leave before 1.
  recorders[0]?.ondataavailable({ data: { size: 1, arrayBuffer: () => sleep(20, Uint8Array.of(1).buffer) } });
  await Promise.all([meeting.stop('one'), meeting.stop('one')]);
  expect(events).toMatchObject([
    { type: 'meetingRecordingStarted', isSystemAudioCaptured: true },
    { type: 'meetingAudioChunk', data: Uint8Array.of(1) },
    { type: 'meetingAudioChunk', data: Uint8Array.of(2) },
    { type: 'meetingRecordingStopped', recordingId: 'one' },
  ]);
  expect(devices.stillOpen()).toEqual([]);
});

test('while it starts, another start is refused and its own stop waits', async () => {
  const { devices, events, meeting } = setUp();
  devices.getDisplayMedia.mockRejectedValue(new Error('refused'));
  // All three calls run before the devices open, so the refusal of 'two' is sent first, and the
  // stop of 'one' waits for the pending start.
  await Promise.all([meeting.start('one', null), meeting.start('two', null), meeting.stop('one')]);
  expect(events).toMatchObject([
    { recordingId: 'two', message: 'A meeting is already being recorded' },
    { type: 'meetingRecordingStarted', isSystemAudioCaptured: false },
    { type: 'meetingAudioChunk' },
    { type: 'meetingRecordingStopped' },
  ]);
});

test('a recorder that fails gives the devices back and leaves nothing to stop', async () => {
  const { devices, recorders, events, meeting } = setUp();
  await meeting.start('one', null);
  recorders[0]?.onerror({ error: new Error('disk') });
  await meeting.stop('one');
  // The first event, `meetingRecordingStarted`, is left out here.
  expect(events.slice(1)).toMatchObject([
    { message: 'Recording failed: Error: disk' },
    { message: 'No meeting is being recorded' },
  ]);
  expect(devices.stillOpen()).toEqual([]);
});

test('a format that cannot be written fails the start and gives the devices back', async () => {
  const { devices, events, meeting } = setUp({ isFormatSupported: false });
  await meeting.start('one', null);
  expect(events).toMatchObject([
    { message: "Couldn't start recording: Error: audio/webm;codecs=opus isn't supported" },
  ]);
  expect(devices.stillOpen()).toEqual([]);
});

test('when no microphone is left, what was heard goes out before the failure', async () => {
  const { devices, events, meeting } = setUp();
  await meeting.start('one', 'Yeti');
  // From here on no replacement can be opened, so unplugging 'Yeti' ends the recording.
  devices.getUserMedia.mockRejectedValue(new Error('no device'));
  devices.unplug('System audio');
  devices.unplug('Yeti');
  // Nothing returns a promise for an unplugged device, so the events are polled until the last
  // piece and the error are out.
  await expect
    .poll(() => events.slice(1))
    .toMatchObject([
      { type: 'meetingSystemAudioEnded' },
      { type: 'meetingAudioChunk' },
      { type: 'meetingRecordingError', message: "Couldn't start the microphone: Error: no device" },
    ]);
});
