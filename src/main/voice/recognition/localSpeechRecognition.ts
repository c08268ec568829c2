import { on } from 'node:events';
import type { AudioEvent } from '@common/voice/audioProtocol';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { correctTranscript } from '../vocabulary/transcriptCorrection';
import { ClipTranscriptionSession, type Transcript } from './clipTranscriptionSession';
import { recognitionSettings } from './recognitionSettings';
import type { TranscriptionCallbacks, TranscriptionProvider, TranscriptionSession } from './transcriptionProvider';

/** The first run may still be downloading the model. */
export const localTranscriptDelaySeconds = 120;

let nextTranscriptionRequestId = 0;

/** Recognition on this machine, by a model that runs in the audio page. */
export class LocalSpeechRecognitionProvider implements TranscriptionProvider {
  readonly displayName = 'On-device (Moonshine)';
  readonly isConfigured = true;
  private readonly modelId = recognitionSettings().localSpeechRecognitionModelId;

  async startStreamingSession(callbacks: TranscriptionCallbacks): Promise<TranscriptionSession> {
    return new LocalSpeechRecognitionSession(callbacks, this);
  }

  preloadModel(): void {
    void audioWindowBridge.send({ type: 'preloadTranscriber', modelId: this.modelId });
  }

  /** The model takes no vocabulary, so the names are mended afterwards. */
  async transcribeClip(clip: Uint8Array, callbacks: TranscriptionCallbacks, signal: AbortSignal): Promise<Transcript> {
    const requestId = ++nextTranscriptionRequestId;
    const events: AsyncIterable<AudioEvent[]> = on(audioWindowBridge, 'audioEvent', { signal });
    void audioWindowBridge.send({ type: 'transcribe', requestId, modelId: this.modelId, pcm16Data: clip });

    for await (const [event] of events) {
      if (event?.type === 'transcriptionError' && event.requestId === requestId) throw new Error(event.message);
      if (event?.type === 'transcriptionResult' && event.requestId === requestId) {
        return { text: correctTranscript(event.text, callbacks.keyterms(), callbacks) };
      }
    }
    throw new Error('The audio window went away');
  }
}

class LocalSpeechRecognitionSession extends ClipTranscriptionSession {
  readonly finalTranscriptFallbackDelaySeconds = localTranscriptDelaySeconds;

  constructor(
    callbacks: TranscriptionCallbacks,
    private readonly provider: LocalSpeechRecognitionProvider,
  ) {
    super(callbacks);
  }

  protected transcribe(clip: Uint8Array, signal: AbortSignal): Promise<Transcript> {
    return this.provider.transcribeClip(clip, this.callbacks, signal);
  }
}
