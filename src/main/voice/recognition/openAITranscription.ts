/*
 * Sends each finished clip to OpenAI as one WAV upload and gives back the text of the answer. The
 * provider only opens sessions; the session inherits the handling of audio from
 * ClipTranscriptionSession and adds the request itself. Whatever goes wrong, be it a timeout, a
 * cancel, a bad status or an answer of the wrong shape, leaves transcribe as a rejection.
 */
import { secondMs } from '@common/durations';
import { captureSampleRate } from '@common/voice/pcm';
import { buildWAVFromPCM16 } from '@common/voice/wav';
import { timeoutSignal } from '@main/shell/timing';
import { vendorAuthHeaders, vendorURL } from '@main/shell/vendors';
import { ClipTranscriptionSession, type Transcript, transcriptSchema } from './clipTranscriptionSession';
import { recognitionSettings } from './recognitionSettings';
import type { TranscriptionCallbacks, TranscriptionProvider, TranscriptionSession } from './transcriptionProvider';

const requestTimeoutMs = 45 * secondMs;

/** Recognition by OpenAI, with the user's own key. */
export class OpenAIAudioTranscriptionProvider implements TranscriptionProvider {
  readonly displayName = 'OpenAI';
  /**
   * Settled when the provider is built, whereas transcribe reads the key and the model again for
   * each clip.
   */
  readonly isConfigured = recognitionSettings().openAIApiKey !== '';

  async startStreamingSession(callbacks: TranscriptionCallbacks): Promise<TranscriptionSession> {
    return new OpenAIAudioTranscriptionSession(callbacks);
  }
}

class OpenAIAudioTranscriptionSession extends ClipTranscriptionSession {
  /** Outlasts the request, so that no answer comes when nobody waits for it. */
  readonly finalTranscriptFallbackDelaySeconds = requestTimeoutMs / secondMs + 1;

  protected async transcribe(clip: Uint8Array, signal: AbortSignal): Promise<Transcript> {
    const { openAIApiKey, openAITranscriptionModel } = recognitionSettings();
    const keyterms = this.callbacks.keyterms();
    const form = new FormData();
    form.set('file', new Blob([buildWAVFromPCM16(clip, captureSampleRate)], { type: 'audio/wav' }), 'speech.wav');
    form.set('model', openAITranscriptionModel);
    // The field is left out when there are no keyterms. Two of them, such as Pavu and Moonshine,
    // give "Vocabulary: Pavu, Moonshine".
    if (keyterms.length > 0) form.set('prompt', `Vocabulary: ${keyterms.join(', ')}`);

    const response = await fetch(vendorURL('openai', '/v1/audio/transcriptions'), {
      method: 'POST',
      headers: vendorAuthHeaders('openai', openAIApiKey),
      body: form,
      signal: timeoutSignal(requestTimeoutMs, signal),
    });
    // Read as text before the status is checked, so that an error body that is not JSON can still
    // be quoted in the message.
    const body = await response.text();
    if (!response.ok) throw new Error(`OpenAI transcription failed (HTTP ${response.status}): ${body}`);
    return { text: transcriptSchema.parse(JSON.parse(body)).text };
  }
}
