import type { TranscriptionCallbacks, TranscriptionProvider, TranscriptionSession } from './transcriptionProvider';

/** A session that can be used while it is still opening: what it is told meanwhile is passed on once it is open. */
export class PendingSession {
  /** Gives the open session, or null when it was cancelled first. Rejects when the provider cannot open one. */
  readonly opened: Promise<TranscriptionSession | null>;

  private session: TranscriptionSession | null = null;
  private audioBufferedBeforeSessionReady: Uint8Array[] = [];
  private hasRequestedFinalTranscript = false;
  private isCancelled = false;

  constructor(provider: TranscriptionProvider, callbacks: TranscriptionCallbacks) {
    this.opened = this.open(provider, callbacks);
  }

  appendPCM16Audio(chunk: Uint8Array): void {
    if (this.session) this.session.appendPCM16Audio(chunk);
    else this.audioBufferedBeforeSessionReady.push(chunk);
  }

  requestFinalTranscript(): void {
    this.hasRequestedFinalTranscript = true;
    this.session?.requestFinalTranscript();
  }

  cancel(): void {
    this.isCancelled = true;
    this.audioBufferedBeforeSessionReady = [];
    this.session?.cancel();
  }

  private async open(provider: TranscriptionProvider, callbacks: TranscriptionCallbacks) {
    const session = await provider.startStreamingSession(callbacks);
    if (this.isCancelled) {
      session.cancel();
      return null;
    }
    this.session = session;
    for (const chunk of this.audioBufferedBeforeSessionReady.splice(0)) session.appendPCM16Audio(chunk);
    if (this.hasRequestedFinalTranscript) session.requestFinalTranscript();
    return session;
  }
}
