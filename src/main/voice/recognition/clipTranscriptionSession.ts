import { absentUnless } from '@common/fieldSchemas';
import { joinChunks } from '@common/voice/pcm';
import { z } from 'zod';
import type { TranscriptionCallbacks, TranscriptionSession } from './transcriptionProvider';

export const transcriptSchema = z.object({
  text: z.string().trim().catch(''),
  confidence: absentUnless(z.number()),
});

export type Transcript = z.infer<typeof transcriptSchema>;

/** A session that keeps its audio until the final words are asked for, then transcribes the clip in one go. */
export abstract class ClipTranscriptionSession implements TranscriptionSession {
  abstract readonly finalTranscriptFallbackDelaySeconds: number;

  private readonly cancellation = new AbortController();
  private chunks: Uint8Array[] = [];
  private isCollecting = true;

  constructor(protected readonly callbacks: TranscriptionCallbacks) {}

  appendPCM16Audio(chunk: Uint8Array): void {
    if (this.isCollecting) this.chunks.push(chunk);
  }

  requestFinalTranscript(): void {
    if (!this.isCollecting) return;
    this.isCollecting = false;
    const clip = joinChunks(this.chunks.splice(0));
    if (clip.byteLength === 0) this.callbacks.onFinalTranscriptReady('');
    else this.transcribeAndReport(clip);
  }

  cancel(): void {
    this.isCollecting = false;
    this.chunks = [];
    this.cancellation.abort();
  }

  protected abstract transcribe(clip: Uint8Array, signal: AbortSignal): Promise<Transcript>;

  private transcribeAndReport(clip: Uint8Array): void {
    const { signal } = this.cancellation;
    this.transcribe(clip, signal).then(
      ({ text, confidence }) => {
        if (signal.aborted) return;
        this.callbacks.onTranscriptUpdate?.(text);
        this.callbacks.onFinalTranscriptReady(text, confidence);
      },
      (error: unknown) => {
        if (!signal.aborted) this.callbacks.onError(error instanceof Error ? error : new Error(String(error)));
      },
    );
  }
}
