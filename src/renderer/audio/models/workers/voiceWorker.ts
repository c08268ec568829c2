import { AutoTokenizer, StyleTextToSpeech2Model } from '@huggingface/transformers';
import { KokoroTTS } from 'kokoro-js';
import type { SynthesisRequest, SynthesizedSpeech } from '../modelContracts';
import { serveModel } from './serveModel';

serveModel<SynthesisRequest, SynthesizedSpeech>(async ({ modelId, device, dtype }) => {
  const [model, tokenizer] = await Promise.all([
    StyleTextToSpeech2Model.from_pretrained(modelId, { device, dtype }),
    AutoTokenizer.from_pretrained(modelId),
  ]);
  const kokoro = new KokoroTTS(model, tokenizer);
  const isKnownVoice = (voiceId: string): voiceId is keyof KokoroTTS['voices'] => Object.hasOwn(kokoro.voices, voiceId);

  return async ({ text, voiceId }) => {
    if (!isKnownVoice(voiceId)) throw new Error(`There is no voice "${voiceId}"`);
    const speech = await kokoro.generate(text, { voice: voiceId });
    return { samples: speech.audio, sampleRate: speech.sampling_rate };
  };
});
