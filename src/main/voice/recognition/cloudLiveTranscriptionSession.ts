import { sum } from '@common/numbers';
import { redactedExcerpt } from '@common/redactSecrets';
import { CloudTranscriptionSession } from './cloudTranscriptionSession';
import type { LiveTranscript } from './liveMessages';
import { LiveTranscriptionSession } from './liveTranscriptionSession';
import type { LocalSpeechRecognitionProvider } from './localSpeechRecognition';
import type { TranscriptionCallbacks, TranscriptionSession } from './transcriptionProvider';

const liveDelaySeconds = 2.4;
const loggedCharacters = 60;

/** Streams speech to the live recognizer. If that cannot give every word, the whole clip is uploaded instead. */
export class CloudLiveTranscriptionSession implements TranscriptionSession {
  private readonly createdAt = Date.now();
  private readonly live: LiveTranscriptionSession;
  /** Collects every chunk from the start, and sends nothing unless it is asked for the final words. */
  private readonly upload: CloudTranscriptionSession;
  private phase: 'live' | 'uploading' | 'finished' = 'live';
  private hasRequestedFinalTranscript = false;
  private settledText = '';
  private interimText = '';
  private lastSettledText = '';
  private readonly confidences: number[] = [];

  constructor(
    private readonly callbacks: TranscriptionCallbacks,
    localFallback: LocalSpeechRecognitionProvider | null,
  ) {
    this.upload = new CloudTranscriptionSession(callbacks, localFallback);
    this.live = new LiveTranscriptionSession(callbacks.keyterms(), {
      onTranscript: (piece) => this.hear(piece),
      onUtteranceEnd: () => this.reportPause(),
      onDone: () => this.finish(),
      onError: ({ code, message }) => {
        console.warn(`⚠️ Live push-to-talk failed (${code}), uploading the clip instead: ${message}`);
        this.moveToUpload();
      },
    });
  }

  get finalTranscriptFallbackDelaySeconds(): number {
    return this.phase === 'uploading' ? this.upload.finalTranscriptFallbackDelaySeconds : liveDelaySeconds;
  }

  appendPCM16Audio(chunk: Uint8Array): void {
    this.upload.appendPCM16Audio(chunk);
    if (this.phase !== 'live') return;
    this.live.sendAudio(chunk);
    if (this.live.hasDroppedAudio) {
      console.warn(
        `⚠️ Live push-to-talk not ready after ${this.elapsedMs}ms and losing audio: uploading the clip instead`,
      );
      this.moveToUpload();
    }
  }

  requestFinalTranscript(): void {
    if (this.hasRequestedFinalTranscript || this.phase === 'finished') return;
    this.hasRequestedFinalTranscript = true;
    if (this.phase === 'uploading') {
      this.upload.requestFinalTranscript();
    } else if (this.live.isReady) {
      this.live.end();
    } else {
      console.log(`🎧 Live push-to-talk not ready at key-up (${this.elapsedMs}ms in): uploading the clip`);
      this.moveToUpload();
    }
  }

  cancel(): void {
    this.phase = 'finished';
    this.live.close();
    this.upload.cancel();
  }

  private get elapsedMs(): number {
    return Date.now() - this.createdAt;
  }

  private get wordsSoFar(): string {
    return `${this.settledText} ${this.interimText}`.trim();
  }

  private get averageConfidence(): number | undefined {
    return this.confidences.length > 0 ? sum(this.confidences) / this.confidences.length : undefined;
  }

  private hear({ text, isFinal, speechFinal, confidence }: LiveTranscript): void {
    if (isFinal) {
      this.settledText = `${this.settledText} ${text}`.trim();
      this.interimText = '';
      if (text && confidence !== undefined) this.confidences.push(confidence);
    } else if (text) {
      this.interimText = text;
    }
    this.callbacks.onTranscriptUpdate?.(this.wordsSoFar);
    if (isFinal && speechFinal) this.reportPause();
  }

  private reportPause(): void {
    if (this.phase !== 'live' || this.hasRequestedFinalTranscript || this.settledText === this.lastSettledText) return;
    this.lastSettledText = this.settledText;
    console.log(
      `🎧 Pause while the key is held, ${this.elapsedMs}ms after the press: ${this.quoteForLog(this.settledText)}`,
    );
    this.callbacks.onUtteranceSettled?.(this.settledText, this.averageConfidence);
  }

  private finish(): void {
    this.cancel();
    const { wordsSoFar, averageConfidence } = this;
    const confidenceNote = averageConfidence === undefined ? '' : `, confidence ${averageConfidence.toFixed(2)}`;
    console.log(
      `🎧 Live push-to-talk: ${this.quoteForLog(wordsSoFar)} ${this.elapsedMs}ms after the press${confidenceNote}`,
    );
    this.callbacks.onFinalTranscriptReady(wordsSoFar, averageConfidence);
  }

  private moveToUpload(): void {
    this.phase = 'uploading';
    this.live.close();
    if (this.hasRequestedFinalTranscript) this.upload.requestFinalTranscript();
  }

  private quoteForLog(words: string): string {
    if (this.callbacks.isOffTheRecord) return `${words.length} characters`;
    return `"${redactedExcerpt(words, loggedCharacters)}"`;
  }
}
