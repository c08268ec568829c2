import { lerp } from '@common/numbers';
import { rootMeanSquareOfPCM16 } from '@common/voice/pcm';

// A chunk is 100 ms.
export const speechStartChunks = 2;
const prerollChunks = 4;
export const minimumUtteranceChunks = 4;

export const minimumSpeechThreshold = 0.012;
const thresholdOverFloor = 3;
const startingNoiseFloor = 0.004;
const noiseFloorLearningRate = 0.05;

interface SpeechLimits {
  /** Quiet chunks in a row that end an utterance. */
  speechEndSilenceChunks: number;
  maximumUtteranceChunks: number;
}

/** What one chunk meant. `chunks` is the sound it adds to the utterance: at the start, the whole pre-roll. */
export type SpeechStep = { loudness: number; chunks: Uint8Array[] } & (
  | { type: 'waiting' | 'started' | 'continued' }
  /** An utterance that is not long enough was a click or a cough. */
  | { type: 'ended'; isLongEnough: boolean }
);

/** Finds where speech starts and ends in a stream of chunks, by loudness against a floor learnt from the room. */
export class SpeechDetector {
  private noiseFloor = startingNoiseFloor;
  private preroll: Uint8Array[] = [];
  private loudStreak = 0;
  private quietStreak = 0;
  private utteranceLength = 0;

  constructor(private readonly limits: SpeechLimits) {}

  push(chunk: Uint8Array): SpeechStep {
    const loudness = rootMeanSquareOfPCM16(chunk);
    const isLoud = loudness > Math.max(minimumSpeechThreshold, this.noiseFloor * thresholdOverFloor);
    this.loudStreak = isLoud ? this.loudStreak + 1 : 0;
    this.quietStreak = isLoud ? 0 : this.quietStreak + 1;
    if (this.utteranceLength > 0) return this.followSpeech(chunk, loudness);

    // Only the quiet between utterances teaches the floor, so speech never raises it.
    if (!isLoud) this.noiseFloor = lerp(this.noiseFloor, loudness, noiseFloorLearningRate);
    return this.awaitSpeech(chunk, loudness);
  }

  /** Forgets everything but the noise floor. */
  reset(): void {
    this.preroll = [];
    this.loudStreak = 0;
    this.quietStreak = 0;
    this.utteranceLength = 0;
  }

  private awaitSpeech(chunk: Uint8Array, loudness: number): SpeechStep {
    this.preroll = [...this.preroll, chunk].slice(-prerollChunks);
    if (this.loudStreak < speechStartChunks) return { type: 'waiting', loudness, chunks: [] };

    const chunks = this.preroll.splice(0);
    this.utteranceLength = chunks.length;
    return { type: 'started', loudness, chunks };
  }

  private followSpeech(chunk: Uint8Array, loudness: number): SpeechStep {
    this.utteranceLength++;
    const { speechEndSilenceChunks, maximumUtteranceChunks } = this.limits;
    if (this.quietStreak < speechEndSilenceChunks && this.utteranceLength < maximumUtteranceChunks) {
      return { type: 'continued', loudness, chunks: [chunk] };
    }

    const isLongEnough = this.utteranceLength - this.quietStreak >= minimumUtteranceChunks;
    this.reset();
    return { type: 'ended', loudness, chunks: [chunk], isLongEnough };
  }
}
