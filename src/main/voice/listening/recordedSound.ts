import { bytesPerSample, captureSampleRate, peakLevelOfPCM16, rootMeanSquareOfPCM16 } from '@common/voice/pcm';
import { minimumSpeechThreshold, minimumUtteranceChunks, speechStartChunks } from './speechDetector';

/** Recognizers invent words for room noise, so a recording that stays below this submits nothing. */
const minimumSpeechPeakLevel = 0.004;
/** Time for a slow microphone to open. Shorter presses are mostly other shortcuts that begin with the same keys. */
const longPressMs = 1000;
/** Less than a whole chunk of zeros may be a microphone that was still waking up. */
const wholeChunkBytes = (captureSampleRate / 10) * bytesPerSample;

/** What the sound of one press tells, whatever the recognizer makes of it. */
export class RecordedSound {
  peakSampleLevelThisSession = 0;
  private readonly startedAt = Date.now();
  private heldMs = 0;
  private byteCount = 0;
  private loudChunkCount = 0;
  private loudStreak = 0;
  private loudChunksInWords: number | null = null;

  get isNearSilent(): boolean {
    return this.peakSampleLevelThisSession < minimumSpeechPeakLevel;
  }

  /** Sound should have come, and none did. */
  get isMicrophoneSilent(): boolean {
    return this.peakSampleLevelThisSession === 0 && (this.byteCount >= wholeChunkBytes || this.heldMs >= longPressMs);
  }

  /** More than the clatter of the keys. */
  get hasSpeech(): boolean {
    return this.loudChunkCount >= minimumUtteranceChunks;
  }

  /** More than a tap. */
  get isMeantAsQuestion(): boolean {
    return this.loudChunkCount >= speechStartChunks || this.heldMs >= longPressMs;
  }

  /** The user went on speaking after the last words that the recognizer gave. */
  get hasSpeechAfterWords(): boolean {
    return this.loudChunksInWords !== null && this.loudChunkCount - this.loudChunksInWords >= speechStartChunks;
  }

  add(chunk: Uint8Array): void {
    this.byteCount += chunk.byteLength;
    this.peakSampleLevelThisSession = Math.max(this.peakSampleLevelThisSession, peakLevelOfPCM16(chunk));
    const isLoud = rootMeanSquareOfPCM16(chunk) > minimumSpeechThreshold;
    if (isLoud) this.loudChunkCount++;
    this.loudStreak = isLoud ? this.loudStreak + 1 : 0;
  }

  /** Words come a little late, so they do not cover speech that is under way. */
  noteWords(): void {
    this.loudChunksInWords = this.loudChunkCount - this.loudStreak;
  }

  noteKeyUp(): void {
    this.heldMs = Date.now() - this.startedAt;
  }
}
