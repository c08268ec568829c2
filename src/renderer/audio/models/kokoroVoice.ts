/*
 * Speaks text with the Kokoro model, which is loaded on the first request and shared by later
 * ones. The full `fp32` weights are tried on the GPU first, and `loadOnGraphicsOrCpu` falls back
 * to the CPU.
 */
import type { SynthesisRequest, SynthesizedSpeech } from './modelContracts';
import { loadOnGraphicsOrCpu, sharedLoad } from './modelLoading';

const kokoroModelId = 'onnx-community/Kokoro-82M-v1.0-ONNX';

const loadKokoro = sharedLoad(async () => {
  console.log('🗣️ Loading Pavu voice (Kokoro)…');
  const { model, processor } = await loadOnGraphicsOrCpu<SynthesisRequest, SynthesizedSpeech>(
    () => new Worker(new URL('./workers/voiceWorker.ts', import.meta.url), { type: 'module' }),
    kokoroModelId,
    'fp32',
  );
  console.log(`🗣️ Pavu voice ready (${processor})`);
  return model;
});

export async function synthesizeWithKokoro(text: string, voiceId: string): Promise<SynthesizedSpeech> {
  return (await loadKokoro()).run({ text, voiceId });
}
