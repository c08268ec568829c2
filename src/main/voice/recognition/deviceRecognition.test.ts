import { setImmediate as settle } from 'node:timers/promises';
import { eventually } from '@dev/testing/eventually';
import { installFakeAudioPage, soundChunks } from '@dev/testing/fakes/fakeAudioPage';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { expect, test, vi } from 'vitest';
import { AdaptiveTranscriptionProvider } from './adaptiveTranscriptionProvider';

async function transcribe(chunkCount = 1) {
  const callbacks = { keyterms: () => ['Pavu', 'John'], onFinalTranscriptReady: vi.fn(), onError: vi.fn() };
  const session = await new AdaptiveTranscriptionProvider().startStreamingSession(callbacks);
  for (const chunk of soundChunks(0.2, chunkCount)) session.appendPCM16Audio(chunk);
  session.requestFinalTranscript();
  session.requestFinalTranscript();
  return { session, ...callbacks };
}

test.each([
  ['OpenAI', 'a-key', 'OpenAI', 0],
  ['openai', '', 'On-device (Moonshine)', 1],
  ['azure', 'a-key', 'On-device (Moonshine)', 1],
  ['', 'a-key', 'On-device (Moonshine)', 0],
])('the provider "%s" with the key "%s" gives %s', (name, key, displayName, warnings) => {
  vi.stubEnv('PAVU_TRANSCRIPTION_PROVIDER', name).stubEnv('OPENAI_API_KEY', key);
  const warn = vi.spyOn(console, 'warn');
  expect(new AdaptiveTranscriptionProvider().displayName).toBe(displayName);
  expect(warn).toHaveBeenCalledTimes(warnings);
});

test('each on-device session takes only its own answer, and a cancelled one none', async () => {
  const page = installFakeAudioPage();
  const [heard, failed, cancelled, empty] = [
    await transcribe(),
    await transcribe(),
    await transcribe(),
    await transcribe(0),
  ];
  const [first = 0, second = 0, third = 0, ...others] = page.commandsOf('transcribe').map(({ requestId }) => requestId);
  cancelled.session.cancel();
  page.emit({ type: 'embeddingResult', requestId: first, embeddings: [] });
  page.emit({ type: 'transcriptionResult', requestId: third, text: 'late' });
  page.emit({ type: 'transcriptionError', requestId: second, message: 'no model' });
  page.emit({ type: 'transcriptionResult', requestId: first, text: 'call jon' });
  await settle();

  expect(heard.onFinalTranscriptReady.mock.calls).toEqual([['call John', undefined]]);
  expect(failed.onError.mock.calls).toEqual([[new Error('no model')]]);
  expect(cancelled.onFinalTranscriptReady).not.toHaveBeenCalled();
  expect(cancelled.onError).not.toHaveBeenCalled();
  expect(empty.onFinalTranscriptReady.mock.calls).toEqual([['']]);
  expect(others).toEqual([]);
  expect(audioWindowBridge.listenerCount('audioEvent')).toBe(0);
});

test('an on-device session fails as soon as the audio page crashes', async () => {
  const page = installFakeAudioPage();
  const { onError } = await transcribe();
  page.crash();
  await settle();
  expect(onError.mock.calls).toEqual([[new Error('The audio engine stopped unexpectedly')]]);
});

test('OpenAI gets the clip with the vocabulary, and its words or its refusal come back as they are', async () => {
  vi.stubEnv('PAVU_TRANSCRIPTION_PROVIDER', 'openai').stubEnv('OPENAI_API_KEY', 'a-key');
  const fetched = vi
    .spyOn(globalThis, 'fetch')
    .mockResolvedValueOnce(Response.json({ text: ' call jon ' }))
    .mockResolvedValueOnce(new Response('slow down', { status: 429 }));
  const [heard, refused] = [await transcribe(), await transcribe()];

  await eventually(() => {
    expect(heard.onFinalTranscriptReady).toHaveBeenCalledWith('call jon', undefined);
    expect(refused.onError).toHaveBeenCalledWith(new Error('OpenAI transcription failed (HTTP 429): slow down'));
  });
  const [url, init] = fetched.mock.calls[0] ?? [];
  expect(url).toBe('https://api.openai.com/v1/audio/transcriptions');
  expect(init?.headers).toEqual({ authorization: 'Bearer a-key' });
  expect(init?.body instanceof FormData && [...init.body]).toEqual([
    ['file', expect.objectContaining({ name: 'speech.wav', type: 'audio/wav', size: 3244 })],
    ['model', 'gpt-4o-transcribe'],
    ['prompt', 'Vocabulary: Pavu, John'],
  ]);
});
