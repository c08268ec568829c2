export interface TranscriptionCallbacks {
  /** The names and words to listen for at this moment. */
  keyterms(): string[];
  /** The words are a call's, and must stay out of the log. */
  isOffTheRecord?: boolean;
  /** Everything heard so far, not a delta. */
  onTranscriptUpdate?(text: string): void;
  /** The speaker paused and every word so far is settled. Only a live recognizer knows this. */
  onUtteranceSettled?(text: string, confidence?: number): void;
  /** The text may be empty. */
  onFinalTranscriptReady(text: string, confidence?: number): void;
  onError(error: Error): void;
}

/** One stretch of speech. It reports its final words or an error, once. */
export interface TranscriptionSession {
  /** How long the final words may take. It grows when the session falls back to a slower way. */
  readonly finalTranscriptFallbackDelaySeconds: number;
  appendPCM16Audio(chunk: Uint8Array): void;
  /** No more audio is coming. Only the first call counts. */
  requestFinalTranscript(): void;
  /** Stops all work; no callback follows. */
  cancel(): void;
}

export interface TranscriptionProvider {
  readonly displayName: string;
  readonly isConfigured: boolean;
  startStreamingSession(callbacks: TranscriptionCallbacks): Promise<TranscriptionSession>;
}
