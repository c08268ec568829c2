/*
 * Turns recorded PCM into text on the device, with one shared loader per model id. A transcription
 * waits for its model to be loaded and warmed up, then converts the bytes to float samples and
 * trims the text that comes back.
 */
import { captureSampleRate, convertPCM16ToFloatSamples } from '@common/voice/pcm';
import { loadOnGraphicsOrCpu, sharedLoad } from './modelLoading';
import type { ModelWorker } from './modelWorker';

type Transcriber = ModelWorker<Float32Array, string>;

/**
 * Holds load functions, not promises, so a failed load is not remembered and `sharedLoad` can
 * start again.
 */
const transcriberPromisesByModelId = new Map<string, () => Promise<Transcriber>>();

async function loadAndWarmUp(modelId: string): Promise<Transcriber> {
  console.log(`🎙️ Loading on-device speech recognition (${modelId})…`);
  const { model } = await loadOnGraphicsOrCpu<Float32Array, string>(
    () => new Worker(new URL('./workers/recognizerWorker.ts', import.meta.url), { type: 'module' }),
    modelId,
    modelId.includes('whisper') ? { encoder_model: 'fp32', decoder_model_merged: 'q4' } : 'fp32',
  );
  // A model's first run is its slowest, so it is spent on a second of silence.
  await model.run(new Float32Array(captureSampleRate));
  console.log('🎙️ On-device speech recognition ready');
  return model;
}

export function loadLocalTranscriber(modelId: string): Promise<Transcriber> {
  // No await separates the lookup from the store, so simultaneous callers get the same loader.
  const load = transcriberPromisesByModelId.get(modelId) ?? sharedLoad(() => loadAndWarmUp(modelId));
  transcriberPromisesByModelId.set(modelId, load);
  return load();
}

export async function transcribe(modelId: string, pcm16Data: Uint8Array): Promise<string> {
  const transcriber = await loadLocalTranscriber(modelId);
  return (await transcriber.run(convertPCM16ToFloatSamples(pcm16Data))).trim();
}
