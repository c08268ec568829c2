import { joinChunks } from '@common/voice/pcm';
import { recognizer } from '@dev/cloud/recognition/recognizer';
import { eventually, until } from '@dev/testing/eventually';
import { installFakeAudioPage, soundChunks } from '@dev/testing/fakes/fakeAudioPage';
import { signedInCloud } from '@dev/testing/signedInCloud';
import { accountService } from '@main/shell/cloud/accountService';
import { expect, onTestFinished, test, vi } from 'vitest';
import { AdaptiveTranscriptionProvider } from './adaptiveTranscriptionProvider';

const liveRoute = 'GET /voice/listen/live';
const uploadRoute = 'POST /voice/transcribe';

async function setUp() {
  const cloud = await signedInCloud();
  const state = cloud.stateOf(recognizer);
  const provider = new AdaptiveTranscriptionProvider();
  provider.isCloudTranscriptionEnabled = true;

  async function listen() {
    const outcome = Promise.withResolvers<[text: string, confidence?: number]>();
    const callbacks = {
      keyterms: () => ['Pavu', 'John'],
      onTranscriptUpdate: vi.fn(),
      onUtteranceSettled: vi.fn(),
      onFinalTranscriptReady: (text: string, confidence?: number) => outcome.resolve([text, confidence]),
      onError: outcome.reject,
    };
    const session = await provider.startStreamingSession(callbacks);
    onTestFinished(() => session.cancel());
    const sent: Uint8Array[] = [];
    const speak = (level: number, count: number) => {
      for (const chunk of soundChunks(level, count)) {
        sent.push(chunk);
        session.appendPCM16Audio(chunk);
      }
    };
    const finish = () => {
      session.requestFinalTranscript();
      return outcome.promise;
    };
    const waitForWords = () => eventually(() => expect(callbacks.onTranscriptUpdate).toHaveBeenCalled());
    return { session, callbacks, speak, finish, waitForWords, sound: () => joinChunks(sent) };
  }
  const soundReceived = (via: string) => joinChunks(state.received.find((speech) => speech.via === via)?.chunks ?? []);
  return { cloud, state, provider, listen, soundReceived };
}

test('speech streams live, a pause is reported once, and the pieces make the final words', async () => {
  const { state, listen, soundReceived } = await setUp();
  state.script = ['open my mail', 'please'];
  const { callbacks, speak, finish, waitForWords, sound } = await listen();
  speak(0.2, 5);
  await waitForWords();
  expect(callbacks.onTranscriptUpdate).toHaveBeenCalledWith('open');
  speak(0, 6);
  speak(0.2, 5);
  await eventually(() => expect(callbacks.onTranscriptUpdate).toHaveBeenCalledWith('open my mail please'));

  expect(await finish()).toEqual(['open my mail please', 0.97]);
  expect(callbacks.onUtteranceSettled.mock.calls).toEqual([['open my mail', 0.97]]);
  expect(state.received).toMatchObject([{ via: 'live', keyterms: ['Pavu', 'John'], languageHints: ['en'] }]);
  expect(soundReceived('live')).toEqual(sound());
});

test('a secret that is said aloud stays out of the log', async () => {
  const { state, listen } = await setUp();
  const log = vi.spyOn(console, 'log');
  state.script = [`the key that I wanted you to have is sk-ant-${'q7'.repeat(20)}`];
  const { speak, finish, waitForWords } = await listen();
  speak(0.2, 5);
  await waitForWords();
  await finish();
  expect(log.mock.calls.join()).toContain('the key that');
  expect(log.mock.calls.join()).not.toContain('q7q7');
});

test('a socket that drops half-way loses no sound, and the upload gets its own time', async () => {
  const { cloud, listen, soundReceived } = await setUp();
  const { session, speak, finish, waitForWords, sound } = await listen();
  speak(0.2, 5);
  await waitForWords();
  expect(session.finalTranscriptFallbackDelaySeconds).toBe(2.4);
  cloud.dropSockets();
  speak(0.3, 5);

  expect(await finish()).toEqual(['What can you do?', 0.97]);
  expect(session.finalTranscriptFallbackDelaySeconds).toBe(30);
  expect(soundReceived('upload')).toEqual(sound());
});

test.each([
  ['the key comes up before the recognizer has started', 3, 2.4],
  ['the queue overflows while the recognizer is starting', 31, 30],
])('the whole clip is uploaded when %s', async (_, chunkCount, delaySeconds) => {
  const { cloud, listen, soundReceived } = await setUp();
  cloud.traffic.hold(liveRoute);
  const { session, speak, finish, sound } = await listen();
  speak(0.2, chunkCount);
  expect(session.finalTranscriptFallbackDelaySeconds).toBe(delaySeconds);
  await finish();
  expect(soundReceived('upload')).toEqual(sound());
});

test('signed out, the failure of the upload is what is reported', async () => {
  const { listen } = await setUp();
  accountService.signOut();
  const { speak, finish } = await listen();
  speak(0.2, 3);
  await expect(finish()).rejects.toThrow('401 SIGNED_OUT: Not signed in');
});

test('a failed upload is transcribed on the device when that is allowed', async () => {
  vi.stubEnv('PAVU_LIVE_PTT', '0');
  const { cloud, provider, listen } = await setUp();
  const page = installFakeAudioPage();
  provider.isLocalFallbackAllowed = true;
  cloud.traffic.fail(uploadRoute, 503);
  const { session, speak, finish, sound } = await listen();
  speak(0.2, 3);
  const outcome = finish();

  const request = await until(() => page.commandsOf('transcribe')[0]);
  expect(request.pcm16Data).toEqual(sound());
  expect(session.finalTranscriptFallbackDelaySeconds).toBe(120);
  page.emit({ type: 'transcriptionResult', requestId: request.requestId, text: 'call jon' });
  expect(await outcome).toEqual(['call John', undefined]);
  expect(cloud.traffic.received(liveRoute)).toEqual([]);
});
