import { captureSampleRate } from '@common/voice/pcm';

const moonshineTokensPerSecond = 6;
const spareSeconds = 1;

/**
 * Moonshine is given a limit on its words, or it may repeat itself without end. The runtime's own limit counts whole
 * seconds only, which cuts a quick "open my mail" short and leaves a clip of under a second a single token.
 */
export function recognitionOptions(modelType: string | null, samples: Float32Array): { max_new_tokens?: number } {
  if (modelType !== 'moonshine') return {};
  const seconds = Math.ceil(samples.length / captureSampleRate) + spareSeconds;
  return { max_new_tokens: seconds * moonshineTokensPerSecond };
}
