import { AutoTokenizer, StyleTextToSpeech2Model } from '@huggingface/transformers';
import { KokoroTTS } from 'kokoro-js';
import type { SynthesisRequest, SynthesizedSpeech } from '../modelContracts';
import { serveModel } from './serveModel';

const voiceCacheName = 'kokoro-voices';

serveModel<SynthesisRequest, SynthesizedSpeech>(async ({ modelId, device, dtype }) => {
  const [model, tokenizer] = await Promise.all([
    StyleTextToSpeech2Model.from_pretrained(modelId, { device, dtype }),
    AutoTokenizer.from_pretrained(modelId),
  ]);
  const kokoro = new KokoroTTS(model, tokenizer);
  const isKnownVoice = (voiceId: string): voiceId is keyof KokoroTTS['voices'] => Object.hasOwn(kokoro.voices, voiceId);

  return async ({ text, voiceId }) => {
    if (!isKnownVoice(voiceId)) throw new Error(`There is no voice "${voiceId}"`);
    try {
      const speech = await kokoro.generate(text, { voice: voiceId });
      return { samples: speech.audio, sampleRate: speech.sampling_rate };
    } catch (error) {
      await forgetDownloadedVoice(voiceId);
      throw error;
    }
  };
});

/** The package keeps whatever the hub answered for a voice, an error page too, and would never ask again. */
async function forgetDownloadedVoice(voiceId: string): Promise<void> {
  try {
    const cache = await caches.open(voiceCacheName);
    const files = (await cache.keys()).filter(({ url }) => url.endsWith(`/${voiceId}.bin`));
    await Promise.all(files.map((file) => cache.delete(file)));
  } catch {
    // Without a cache nothing was kept, and the failure to speak is the one worth reporting.
  }
}
