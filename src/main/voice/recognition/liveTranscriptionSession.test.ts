import { recognizer } from '@dev/cloud/recognition/recognizer';
import { until } from '@dev/testing/eventually';
import { signedInCloud } from '@dev/testing/signedInCloud';
import { expect, onTestFinished, test, vi } from 'vitest';
import { LiveTranscriptionSession } from './liveTranscriptionSession';

function connect() {
  const handlers = { onTranscript: vi.fn(), onUtteranceEnd: vi.fn(), onError: vi.fn() };
  const session = new LiveTranscriptionSession(['Pavu'], handlers, 'whisper');
  onTestFinished(() => session.close());
  return { session, ...handlers };
}

test('odd messages are read leniently, and nothing follows the one error', async () => {
  const cloud = await signedInCloud();
  const { session, onTranscript, onError } = connect();
  const { socket, purpose } = await until(() => cloud.stateOf(recognizer).received[0]);
  socket?.send({ type: 'weather' });
  socket?.send({ type: 'transcript', isFinal: 'yes', confidence: 'high' });
  socket?.send({ type: 'error' });
  socket?.say('too late');
  await until(() => !socket?.isOpen);

  expect(purpose).toBe('whisper');
  expect(onTranscript.mock.calls).toEqual([[{ text: '', isFinal: false, speechFinal: false }]]);
  expect(onError.mock.calls).toMatchObject([[{ code: 'ERROR', message: 'The live recogniser failed' }]]);
  expect(session.isOpen).toBe(false);
});

test('a refused socket and one that never starts each fail with their code', async () => {
  const cloud = await signedInCloud();
  cloud.traffic.fail('GET /voice/listen/live', 503, { times: 1 });
  const refused = connect();
  await until(() => !refused.session.isOpen);
  expect(refused.onError.mock.calls).toMatchObject([
    [{ code: 'CONNECT_FAILED', message: 'The live recogniser could not connect' }],
  ]);

  vi.useFakeTimers();
  const slow = connect();
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  expect(slow.onError.mock.calls).toMatchObject([[{ code: 'TIMEOUT' }]]);
});
