/*
 * Tests the model handlers down to the worker boundary, where a fake `Worker` answers from the
 * `load` and `run` mocks. Commands go in through `ask`, which resolves with the first event sent
 * back. Loading, CPU fallback, retries and vector handling therefore run as real code.
 */
import { dispatch } from '@common/handlers';
import type { AudioEvent, ModelCommand } from '@common/voice/audioProtocol';
import { beforeEach, expect, test, vi } from 'vitest';
import type { ModelSetup, WorkerReply, WorkerRequest } from './modelContracts';

const load = vi.fn<(setup: ModelSetup) => void>();
const run = vi.fn<(input: unknown) => unknown>();
/**
 * Workers created minus workers terminated, which shows whether a failed one was left running.
 */
let liveWorkers: number;
let ask: (command: ModelCommand) => Promise<AudioEvent | undefined>;

class FakeWorker {
  onmessage?: (event: { data: WorkerReply<unknown> }) => void;

  constructor() {
    liveWorkers++;
  }

  postMessage(request: WorkerRequest<unknown>): void {
    // The answer comes from a timer, as a real worker's reply would come later, so requests made
    // together overlap.
    setTimeout(() => this.onmessage?.({ data: this.answer(request) }));
  }

  terminate(): void {
    liveWorkers--;
  }

  private answer(request: WorkerRequest<unknown>): WorkerReply<unknown> {
    try {
      if (request.type === 'run') return { type: 'result', requestId: request.requestId, output: run(request.input) };
      load(request.setup);
      return { type: 'loaded' };
    } catch {
      return { type: 'failure', message: 'offline' };
    }
  }
}

function fail(): never {
  throw new Error();
}

beforeEach(async () => {
  // Shared loads live in module variables. Without fresh modules, a model loaded in one test would
  // still be there in the next.
  vi.resetModules();
  vi.resetAllMocks();
  vi.stubGlobal('Worker', FakeWorker);
  liveWorkers = 0;
  const { modelHandlers } = await import('./modelHandlers');
  ask = (command) => new Promise((resolve) => dispatch(modelHandlers(resolve), command));
});

const transcribe = { type: 'transcribe', requestId: 1, modelId: 'whisper-tiny', pcm16Data: new Uint8Array(8) } as const;
const renderClip = { type: 'renderKokoroClip', requestId: 2, text: 'hello', voiceId: 'af_heart' } as const;

test.each<[ModelCommand, AudioEvent]>([
  [transcribe, { type: 'transcriptionError', requestId: 1, message: 'offline' }],
  [renderClip, { type: 'kokoroClipRendered', requestId: 2, wavData: null, error: 'offline' }],
  [
    { type: 'preloadVoice', voiceId: 'af_heart' },
    { type: 'voiceError', message: 'offline' },
  ],
  [
    { type: 'embedTexts', requestId: 3, texts: ['a'], purpose: 'query' },
    { type: 'embeddingResult', requestId: 3, embeddings: null, error: 'offline' },
  ],
])('a failed download answers $type with its failure', async (command, failure) => {
  load.mockImplementation(fail);
  expect(await ask(command)).toEqual(failure);
  // The recognizer and the voice each use up two workers here, GPU then CPU, and the embedding
  // model one. None may survive.
  expect(liveWorkers).toBe(0);
});

test('the recognizer falls back to the CPU and is warmed up before it hears anything', async () => {
  load.mockImplementationOnce(fail);
  run.mockReturnValue(' hello ');
  expect(await ask(transcribe)).toEqual({ type: 'transcriptionResult', requestId: 1, text: 'hello' });
  expect(load.mock.calls.flat()).toMatchObject([
    { device: 'webgpu', dtype: { encoder_model: 'fp32', decoder_model_merged: 'q4' } },
    { device: 'wasm', dtype: 'q8' },
  ]);
  // The warm-up takes one second, 16,000 zero samples. The clip's 8 bytes are 4 samples of 16
  // bits.
  expect(run.mock.calls.flat()).toEqual([new Float32Array(16_000), new Float32Array(4)]);
});

test('a model that failed to load or to run is loaded afresh, and then kept', async () => {
  // The first request uses up both failures, on the GPU and on the CPU. The second loads but fails
  // to run, which ends its worker. The third makes the fourth load, and the last request reuses
  // that model.
  load.mockImplementationOnce(fail).mockImplementationOnce(fail);
  run.mockImplementationOnce(fail).mockReturnValue({ samples: new Float32Array(24_000), sampleRate: 24_000 });
  expect([await ask(renderClip), await ask(renderClip)]).toMatchObject([{ wavData: null }, { wavData: null }]);
  // 24,000 samples of two bytes plus a 44-byte WAV header.
  expect(await ask(renderClip)).toHaveProperty('wavData.byteLength', 48_044);
  await ask(renderClip);
  expect([load.mock.calls.length, liveWorkers]).toEqual([4, 1]);
});

test('embedding requests share one load and get short vectors of unit length', async () => {
  const vector = (length: number, ...values: number[]) => Float32Array.from({ length }, (_, at) => values[at] ?? 0);
  // The 9s start at index 256, so they would distort the result if the vector were scaled before
  // it is cut. What is kept has length 5, and 3 and 4 become 0.6 and 0.8. The all-zero vector must
  // stay zero instead of turning into NaN.
  run.mockReturnValueOnce([vector(768, 3, 4).fill(9, 256)]).mockReturnValueOnce([vector(768)]);
  const results = await Promise.all([
    ask({ type: 'embedTexts', requestId: 1, texts: ['tea'], purpose: 'query' }),
    ask({ type: 'embedTexts', requestId: 2, texts: ['milk'], purpose: 'document' }),
  ]);
  expect(results).toMatchObject([
    { requestId: 1, embeddings: [new Uint8Array(vector(256, 0.6, 0.8).buffer)] },
    { requestId: 2, embeddings: [new Uint8Array(1024)] },
  ]);
  expect(run.mock.calls.flat(2)).toEqual(['task: search result | query: tea', 'title: none | text: milk']);
  expect(load).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ device: 'wasm', dtype: 'q8' }));
});
