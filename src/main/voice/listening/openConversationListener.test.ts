/*
 * Feeds chunks to an OpenConversationListener through a fake page and checks what it reports.
 * Texts and speech on/off flags land in one `events` array, so their order is checked as well. The
 * recognizer's answers are given by hand, through the callbacks of a session.
 */
import { setImmediate as settle } from 'node:timers/promises';
import { installFakeAudioPage } from '@dev/testing/fakes/fakeAudioPage';
import { fakeRecognizer } from '@dev/testing/fakes/fakeRecognizer';
import { expect, test } from 'vitest';
import { OpenConversationListener } from './openConversationListener';

function setUp() {
  const page = installFakeAudioPage();
  const recognizer = fakeRecognizer();
  const listener = new OpenConversationListener(recognizer, () => 'Yeti');
  const events: (string | boolean)[] = [];
  listener.on('utterance', (text) => events.push(text)).on('speechActivityChange', (isOn) => events.push(isOn));
  listener.start();
  return { page, recognizer, listener, events };
}

// The pre-roll of four counts toward the length. After nine quiet chunks it holds two quiet and
// two loud ones, just enough, and nine more follow: 4 + 9 = 13. After one quiet chunk it holds
// three, one too few, and the session gets no sound.
test.each([
  { quietBefore: 9, chunks: 13, isTranscribed: true },
  { quietBefore: 1, chunks: 0, isTranscribed: false },
])(
  'two loud chunks after $quietBefore quiet ones: transcribed is $isTranscribed',
  async ({ quietBefore, chunks, isTranscribed }) => {
    const { page, recognizer, events } = setUp();
    page.hear(0, quietBefore);
    page.hear(0.2, 2);
    page.hear(0, 9);
    await settle();
    const session = recognizer.session();
    expect(session.chunks).toHaveLength(chunks);
    expect(isTranscribed ? session.requestFinalTranscript : session.cancel).toHaveBeenCalledOnce();
    expect(events).toEqual([true, false]);
  },
);

test('a click starts nothing, and a noisy room raises the bar', () => {
  const { page, events } = setUp();
  page.hear(0.2, 1);
  // A hundred chunks at 0.01 bring the noise floor from 0.004 to almost 0.01. Three times that is
  // about 0.03, so 0.025 is not speech but 0.05 is.
  page.hear(0.01, 100);
  page.hear(0.025, 2);
  expect(events).toEqual([]);
  page.hear(0.05, 2);
  expect(events).toEqual([true]);
});

test('speech without a pause is cut every 30 seconds, and only real words are reported', async () => {
  const { page, recognizer, events } = setUp();
  // This is 60 seconds in chunks of 100 ms, and no chunk is lost at the cut.
  page.hear(0.2, 600);
  await settle();
  expect(recognizer.sessions.map(({ chunks }) => chunks.length)).toEqual([300, 300]);
  recognizer.session(0).callbacks.onFinalTranscriptReady(' ');
  recognizer.session(1).callbacks.onFinalTranscriptReady(' hello ');
  expect(events).toEqual([true, false, true, false, 'hello']);
});

test.each(['pause', 'stop'])('a %s drops what is being said and words that are still on their way', async (way) => {
  const { page, recognizer, listener, events } = setUp();
  // The first 300 chunks are a finished utterance that waits for its words; the last five are one
  // under way.
  page.hear(0.2, 305);
  await settle();
  if (way === 'pause') listener.setPaused(true);
  else listener.stop();
  page.hear(0.2, 5);
  recognizer.session(0).callbacks.onFinalTranscriptReady('hello');

  expect(events).toEqual([true, false, true, false]);
  expect(recognizer.session(1).cancel).toHaveBeenCalled();
  expect(page.commandsOf('startMicrophone')).toMatchObject([{ preferredMicrophoneLabel: 'Yeti' }]);
  expect(page.commandsOf('stopMicrophone')).toHaveLength(way === 'stop' ? 1 : 0);
});

test('a crash of the audio page ends what was being said, and listening goes on with the new page', () => {
  const { page, listener, events } = setUp();
  page.hear(0.2, 5);
  page.crash();
  expect(events).toEqual([true, false]);
  page.finishLoading();
  listener.stop();
  // After the stop, a new page gets no start command, so the count stays at two.
  page.finishLoading();
  expect(page.commandsOf('startMicrophone').map((start) => start.preferredMicrophoneLabel)).toEqual(['Yeti', 'Yeti']);
});
