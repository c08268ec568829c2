/*
 * Turns whole clips of speech into text by sending them to the audio page and waiting for its
 * answer. The provider opens a session for a stretch of speech, and the session hands each clip
 * back to the provider's transcribeClip, so the request to the page is made in one place.
 * Cancelling travels the same way, through the signal that is passed along to askAudioPage.
 */
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { askAudioPage } from '../askAudioPage';
import { correctTranscript } from '../vocabulary/transcriptCorrection';
import { ClipTranscriptionSession, type Transcript } from './clipTranscriptionSession';
import { recognitionSettings } from './recognitionSettings';
import type { TranscriptionCallbacks, TranscriptionProvider, TranscriptionSession } from './transcriptionProvider';

/** The first run may still be downloading the model. */
export const localTranscriptDelaySeconds = 120;

/**
 * Shared by all providers in this process, so no two requests from here carry the same id. It is
 * raised before use, so the first id is 1.
 */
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
    const answer = await askAudioPage(
      { type: 'transcribe', requestId: ++nextTranscriptionRequestId, modelId: this.modelId, pcm16Data: clip },
      ['transcriptionResult', 'transcriptionError'],
      signal,
    );
    // The page reports a failure as an ordinary message, so it becomes a rejection here. Past this
    // line the answer can only be a result that has text.
    if (answer.type === 'transcriptionError') throw new Error(answer.message);
    // The keyterms are asked for after the answer has come, so the correction works with the names
    // that matter then, not when the clip was sent.
    return { text: correctTranscript(answer.text, callbacks.keyterms(), callbacks) };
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
