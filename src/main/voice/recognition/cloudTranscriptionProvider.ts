import { CloudLiveTranscriptionSession } from './cloudLiveTranscriptionSession';
import { CloudTranscriptionSession } from './cloudTranscriptionSession';
import type { LocalSpeechRecognitionProvider } from './localSpeechRecognition';
import { recognitionSettings } from './recognitionSettings';
import type { TranscriptionCallbacks, TranscriptionProvider, TranscriptionSession } from './transcriptionProvider';

export class CloudTranscriptionProvider implements TranscriptionProvider {
  readonly displayName = 'Pavu Cloud';
  readonly isConfigured = true;
  /** Whether a failed upload may be transcribed on this machine. */
  isLocalFallbackAllowed = false;

  constructor(private readonly localProvider: LocalSpeechRecognitionProvider) {}

  async startStreamingSession(callbacks: TranscriptionCallbacks): Promise<TranscriptionSession> {
    const localFallback = this.isLocalFallbackAllowed ? this.localProvider : null;
    return recognitionSettings().isLivePushToTalkEnabled
      ? new CloudLiveTranscriptionSession(callbacks, localFallback)
      : new CloudTranscriptionSession(callbacks, localFallback);
  }
}
