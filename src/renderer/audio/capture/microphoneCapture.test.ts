/*
 * Puts a microphone capture through its life on fake devices: chunking, the move away from silent
 * or unplugged devices, and starts, stops and failures that cross. The helpers from `setUp` reduce
 * the recorded events to chunk sizes in bytes and to labels in the order of starting. Rescues and
 * replacements go on in the background, so the cases wait with `settle` or a poll before they
 * look.
 */
import { setImmediate as settle } from 'node:timers/promises';
import type { AudioEvent } from '@common/voice/audioProtocol';
import { installFakeCaptureDevices } from '@dev/testing/fakes/fakeCaptureDevices';
import { expect, test } from 'vitest';
import { MicrophoneCapture } from './microphoneCapture';

function setUp(labels = ['Built-in Microphone']) {
  const devices = installFakeCaptureDevices(labels);
  const events: AudioEvent[] = [];
  const microphone = new MicrophoneCapture((event) => events.push(event));
  const chunkSizes = () => events.flatMap((event) => (event.type === 'microphoneChunk' ? event.pcm16Data.length : []));
  const labelsStarted = () =>
    events.flatMap((event) => (event.type === 'microphoneStarted' ? event.microphoneLabel : []));
  return { devices, events, microphone, chunkSizes, labelsStarted };
}

test('sound leaves in chunks of 100 ms with its level, and the rest at the stop', async () => {
  const { devices, events, microphone, chunkSizes, labelsStarted } = setUp();
  // The second start is ignored while the first holds the request, and as no device is called
  // "Unplugged", the built-in one opens.
  await Promise.all([microphone.start('Unplugged'), microphone.start(null)]);
  devices.play(0.5, 1);
  devices.play(0.25, 13);
  microphone.stop();

  expect(labelsStarted()).toEqual(['Built-in Microphone']);
  // 14 blocks of 128 samples are 1792: a chunk of 1600 at two bytes each, then the 192 left over.
  expect(chunkSizes()).toEqual([3200, 384]);
  expect(events.filter(({ type }) => type === 'microphoneLevel')).toMatchObject([{ level: 0.5 }, { level: 0.25 }]);
  expect(devices.stillOpen()).toEqual([]);
});

test('silent devices are replaced best first, each once, never by a virtual one', async () => {
  const { devices, microphone, chunkSizes, labelsStarted } = setUp([
    'Dock',
    'MacBook Air Microphone',
    'iPhone Microphone',
    'Display Audio',
    'Shure MV7',
  ]);
  await microphone.start(null);
  for (let device = 0; device < 5; device++) {
    // 63 blocks are 8064 samples, just past five chunks. The 16 chunks expected from four devices
    // are four each, so the rescue steps in before a fifth is sent.
    devices.play(0, 63);
    await settle();
  }
  expect(labelsStarted()).toEqual(['Dock', 'Shure MV7', 'Display Audio', 'MacBook Air Microphone']);
  expect(chunkSizes()).toEqual(Array(16).fill(3200));
  expect(devices.stillOpen()).toEqual([]);
});

test.each([
  { isRescueAllowed: false, firstLevel: 0 },
  { isRescueAllowed: true, firstLevel: 0.001 },
])(
  'zeros flow on when the rescue is $isRescueAllowed and the first block is $firstLevel',
  async ({ isRescueAllowed, firstLevel }) => {
    const { devices, microphone, chunkSizes } = setUp(['Dock', 'Yeti']);
    await microphone.start(null, isRescueAllowed);
    devices.play(firstLevel, 1);
    devices.play(0, 124);
    // 125 blocks of 128 samples make exactly ten chunks, so nothing was held back.
    expect(chunkSizes()).toHaveLength(10);
  },
);

test('a stop while the device opens closes it unannounced, and a start right behind gets the device it asked for', async () => {
  const { devices, microphone, labelsStarted } = setUp(['Dock', 'Yeti']);
  void microphone.start('Dock');
  microphone.stop();
  // This start makes a new request object, by which the first opening sees that it is no longer
  // wanted and closes its capture.
  void microphone.start('Yeti');
  await settle();
  expect(labelsStarted()).toEqual(['Yeti']);
  expect(devices.stillOpen()).toEqual(['Yeti']);
});

test('a failure is reported with its name, leaves nothing open, and does not block the next start', async () => {
  const { devices, events, microphone } = setUp();
  devices.addModule.mockRejectedValueOnce(new DOMException('no worklet', 'AbortError'));
  await microphone.start(null);
  expect(devices.stillOpen()).toEqual([]);
  // The failure has cleared the request; otherwise this start would return at once.
  await microphone.start(null);
  expect(events).toMatchObject([
    { type: 'microphoneError', message: 'AbortError: no worklet' },
    { type: 'microphoneStarted' },
  ]);
});

test('a microphone that is switched off is replaced by the default one', async () => {
  const { devices, microphone, labelsStarted } = setUp(['Built-in Microphone', 'Headset']);
  await microphone.start('Headset');
  // No sound was heard, but the headset was asked for by name, so the default is still worth a
  // try.
  devices.unplug('Headset');
  await expect.poll(labelsStarted).toEqual(['Headset', 'Built-in Microphone']);
  microphone.stop();
  expect(devices.stillOpen()).toEqual([]);
});

test('a default microphone that ends before any sound is reported, not opened over and over', async () => {
  const { devices, events, microphone } = setUp();
  await microphone.start(null, false);
  // Only the first session hears sound. Its end leads to a reopening, while the second ends
  // unheard and is reported.
  devices.play(0.1, 1);
  for (let time = 0; time < 2; time++) {
    devices.unplug('Default - Built-in Microphone');
    await settle();
  }
  expect(events.map(({ type }) => type)).toEqual(['microphoneStarted', 'microphoneStarted', 'microphoneError']);
  expect(devices.stillOpen()).toEqual([]);
});
