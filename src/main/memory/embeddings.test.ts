/*
 * Takes the embedding client through one sequence against a fake audio page: off, warm-up, a late
 * answer, a failure and the recovery. The steps share the module's state, so their order matters.
 */
import { installFakeAudioPage } from '@dev/testing/fakes/fakeAudioPage';
import { expect, it, onTestFinished, vi } from 'vitest';
import { embedTexts, setLocalEmbeddingEnabled } from './embeddings';

it('asks the audio page only while it is on, and gives up on a late or failed answer', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const audio = installFakeAudioPage();
  const lastRequestId = () => audio.commandsOf('embedTexts').at(-1)?.requestId ?? 0;
  expect(await embedTexts(['off'], 'query', 100)).toBeNull();

  setLocalEmbeddingEnabled(true);
  // Turning it on twice warms the model up once.
  setLocalEmbeddingEnabled(true);
  expect(audio.commandsOf('embedTexts')).toMatchObject([{ texts: ['warm up'] }]);

  const late = embedTexts(['late'], 'query', 100);
  const lateId = lastRequestId();
  const answered = embedTexts(['answered'], 'document', 500);
  await vi.advanceTimersByTimeAsync(100);
  // The padding byte makes the vector's bytes start at offset 1, where a `Float32Array` cannot be
  // laid over the buffer directly.
  const unaligned = Uint8Array.of(0, ...new Uint8Array(Float32Array.of(0.5, -1).buffer)).subarray(1);
  // The first request has already timed out, so its answer must be ignored without disturbing the
  // second.
  for (const requestId of [lateId, lastRequestId()])
    audio.emit({ type: 'embeddingResult', requestId, embeddings: [unaligned] });
  expect(await late).toBeNull();
  expect(await answered).toEqual([Float32Array.of(0.5, -1)]);

  const failed = embedTexts(['failed'], 'query', 100);
  audio.emit({ type: 'embeddingResult', requestId: lastRequestId(), embeddings: null, error: 'no model' });
  expect(await failed).toBeNull();

  const answerLast = () => audio.emit({ type: 'embeddingResult', requestId: lastRequestId(), embeddings: [unaligned] });
  // The query returns null at once but still sends its request, and the answer to that request
  // ends the failed state.
  expect(await embedTexts(['does not wait for the new load'], 'query', 100)).toBeNull();
  answerLast();
  const recovered = embedTexts(['waits again'], 'query', 100);
  answerLast();
  expect(await recovered).toHaveLength(1);
});
