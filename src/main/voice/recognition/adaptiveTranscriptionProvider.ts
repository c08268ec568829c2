import { CloudTranscriptionProvider } from './cloudTranscriptionProvider';
import { LocalSpeechRecognitionProvider } from './localSpeechRecognition';
import { OpenAIAudioTranscriptionProvider } from './openAITranscription';
import { recognitionSettings } from './recognitionSettings';
import type { TranscriptionCallbacks, TranscriptionProvider, TranscriptionSession } from './transcriptionProvider';

/** The one recognizer that everyone shares. A session stays with the provider that was active when it started. */
export class AdaptiveTranscriptionProvider implements TranscriptionProvider {
  isCloudTranscriptionEnabled = false;

  private readonly localProvider = new LocalSpeechRecognitionProvider();
  private readonly deviceProvider = makeDeviceTranscriptionProvider(this.localProvider);
  private readonly cloudProvider = new CloudTranscriptionProvider(this.localProvider);

  get displayName(): string {
    return this.activeProvider.displayName;
  }

  get isConfigured(): boolean {
    return this.activeProvider.isConfigured;
  }

  set isLocalFallbackAllowed(isAllowed: boolean) {
    this.cloudProvider.isLocalFallbackAllowed = isAllowed;
  }

  startStreamingSession(callbacks: TranscriptionCallbacks): Promise<TranscriptionSession> {
    return this.activeProvider.startStreamingSession(callbacks);
  }

  preloadLocalModel(): void {
    this.localProvider.preloadModel();
  }

  private get activeProvider(): TranscriptionProvider {
    return this.isCloudTranscriptionEnabled ? this.cloudProvider : this.deviceProvider;
  }
}

export function makeTranscriptionProvider(): AdaptiveTranscriptionProvider {
  return new AdaptiveTranscriptionProvider();
}

function makeDeviceTranscriptionProvider(localProvider: TranscriptionProvider): TranscriptionProvider {
  const { preferredTranscriptionProvider: name } = recognitionSettings();
  if (name === 'openai') {
    const openAIProvider = new OpenAIAudioTranscriptionProvider();
    if (openAIProvider.isConfigured) return openAIProvider;
    console.warn(
      '⚠️ Transcription: OpenAI preferred but OPENAI_API_KEY is not set, falling back to on-device speech recognition',
    );
  } else if (name !== 'local') {
    console.warn(`⚠️ Transcription: unknown provider "${name}", using on-device speech recognition`);
  }
  return localProvider;
}
