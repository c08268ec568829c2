/*
 * Turns a series of levels into spans of speech, judging each level against a noise floor that it
 * learns as it goes. Three loud frames in a row open a span, and more than 450 ms without one
 * closes it. Closed spans wait until they are taken. Frames must come in order of time.
 */
import { secondMs } from '@common/durations';
import { lerp } from '@common/numbers';
import type { SpeechSpan } from '@common/voice/audioProtocol';

export const vadFrameMs = 50;
const frameSeconds = vadFrameMs / secondMs;
const vadOnsetFrames = 3;
const vadHangoverMs = 450;
const vadMinimumSpanSeconds = 0.3;
const vadThresholdOverFloor = 3.5;
const vadMinimumThreshold = 0.004;

const startingNoiseFloor = 0.002;
const minimumNoiseFloor = 0.0003;
/** The floor drops quickly, rises slowly, and all but stands still under speech. */
const floorLearningRates = { belowFloor: 0.1, quiet: 0.005, speech: 0.0005 };

/** Finds when the microphone carried speech, from one level every 50 ms. */
export class SpeechSpanTracker {
  private noiseFloor = startingNoiseFloor;
  private consecutiveSpeechFrames = 0;
  private openSpanStart: number | null = null;
  private lastSpeechAt = 0;
  private readonly pendingSpans: SpeechSpan[] = [];

  pushFrame(level: number, atSeconds: number): void {
    // The floor starts at 0.002, so the first threshold is 0.007. In a very quiet room the minimum
    // of 0.004 takes over.
    const isSpeech = level > Math.max(this.noiseFloor * vadThresholdOverFloor, vadMinimumThreshold);
    this.learnFloor(level, isSpeech);

    if (!isSpeech) {
      this.consecutiveSpeechFrames = 0;
      if ((atSeconds - this.lastSpeechAt) * secondMs > vadHangoverMs) this.closeOpenSpan();
      return;
    }
    this.lastSpeechAt = atSeconds;
    if (++this.consecutiveSpeechFrames >= vadOnsetFrames) {
      // Dated back to the first of the three frames: when the third comes at 0.30 s, the span
      // starts at 0.20 s.
      this.openSpanStart ??= Math.max(0, atSeconds - (vadOnsetFrames - 1) * frameSeconds);
    }
  }

  closeOpenSpan(): void {
    const start = this.openSpanStart;
    const end = this.lastSpeechAt + frameSeconds;
    this.openSpanStart = null;
    // Four loud frames from 0.10 s end at 0.30 s; those 0.2 s are too short and are dropped.
    if (start !== null && end - start >= vadMinimumSpanSeconds) {
      this.pendingSpans.push([toHundredths(start), toHundredths(end)]);
    }
  }

  /** The spans that closed since the last call. */
  takeSpans(): SpeechSpan[] {
    return this.pendingSpans.splice(0);
  }

  private learnFloor(level: number, isSpeech: boolean): void {
    const { belowFloor, quiet, speech } = floorLearningRates;
    const risingRate = isSpeech ? speech : quiet;
    const rate = level < this.noiseFloor ? belowFloor : risingRate;
    // The lower limit keeps pure silence from pulling the floor down to 0.
    this.noiseFloor = Math.max(minimumNoiseFloor, lerp(this.noiseFloor, level, rate));
  }
}

function toHundredths(seconds: number): number {
  return Math.round(seconds * 100) / 100;
}
