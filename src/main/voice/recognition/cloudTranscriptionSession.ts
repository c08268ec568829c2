import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { captureSampleRate } from '@common/voice/pcm';
import { buildWAVFromPCM16 } from '@common/voice/wav';
import { accountService } from '@main/shell/cloud/accountService';
import { readCloudData } from '@main/shell/cloud/cloudEnvelope';
import { readCloudApiError } from '@main/shell/cloud/cloudErrors';
import { timeoutSignal } from '@main/shell/timing';
import { ClipTranscriptionSession, type Transcript, transcriptSchema } from './clipTranscriptionSession';
import { type LocalSpeechRecognitionProvider, localTranscriptDelaySeconds } from './localSpeechRecognition';
import { languageHints } from './spokenLanguages';
import type { TranscriptionCallbacks } from './transcriptionProvider';

const uploadTimeoutMs = 20 * secondMs;
const uploadDelaySeconds = 30;

/** Uploads the whole clip to the cloud; when that fails and a fallback is given, transcribes it on this machine. */
export class CloudTranscriptionSession extends ClipTranscriptionSession {
  finalTranscriptFallbackDelaySeconds = uploadDelaySeconds;

  constructor(
    callbacks: TranscriptionCallbacks,
    private readonly localFallback: LocalSpeechRecognitionProvider | null,
  ) {
    super(callbacks);
  }

  protected async transcribe(clip: Uint8Array, signal: AbortSignal): Promise<Transcript> {
    try {
      return await this.upload(clip, signal);
    } catch (error) {
      signal.throwIfAborted();
      if (!this.localFallback) {
        console.warn(`⚠️ Cloud transcription failed: ${errorMessage(error)}`);
        throw error;
      }
      console.warn(`⚠️ Cloud transcription failed, transcribing on this Mac: ${errorMessage(error)}`);
      this.finalTranscriptFallbackDelaySeconds = localTranscriptDelaySeconds;
      return this.localFallback.transcribeClip(clip, this.callbacks, signal);
    }
  }

  private async upload(clip: Uint8Array, signal: AbortSignal): Promise<Transcript> {
    const query = new URLSearchParams();
    for (const keyterm of this.callbacks.keyterms()) query.append('keyterm', keyterm);
    for (const code of languageHints()) query.append('language_hint', code);

    const response = await accountService.authorizedFetch(`/voice/transcribe?${query}`, {
      method: 'POST',
      headers: { 'content-type': 'audio/wav', accept: 'application/json' },
      body: buildWAVFromPCM16(clip, captureSampleRate),
      signal: timeoutSignal(uploadTimeoutMs, signal),
    });
    if (!response.ok) {
      const { status, code, message } = await readCloudApiError(response);
      throw new Error(`${status} ${code}: ${message}`);
    }
    return readCloudData(response, transcriptSchema);
  }
}
