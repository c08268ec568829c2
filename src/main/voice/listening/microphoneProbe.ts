/*
 * Turns chunks into meter readings and, in time, a verdict. The detector sorts each chunk by
 * loudness, while the probe gathers the sound of the utterance and counts how long it has
 * listened. Its count and loudest level are not reset, so another microphone needs a new probe.
 */
import { clamp01 } from '@common/numbers';
import type { MicCheckProblem, MicCheckState } from '@common/voice/micCheckState';
import { SpeechDetector } from './speechDetector';

// A chunk is 100 ms.
const speechLimits = { speechEndSilenceChunks: 8, maximumUtteranceChunks: 80 };
const silentMicrophoneChunks = 15;
const faintHintAfterChunks = 30;
const nothingHeardAfterChunks = 120;

const faintLevelThreshold = 0.006;
const meterFloorDecibels = -60;
const meterCeilingDecibels = -12;

interface ProbeReading {
  meter: Pick<MicCheckState, 'level' | 'isLevelLow' | 'isSpeechDetected'>;
  /** Either of these ends the listening. */
  problem?: MicCheckProblem;
  utterance?: Uint8Array[];
}

/** Judges a microphone by its chunks, until it has heard one utterance or knows what is wrong. */
export class MicrophoneProbe {
  private readonly detector = new SpeechDetector(speechLimits);
  private utterance: Uint8Array[] = [];
  private chunkCount = 0;
  private loudest = 0;

  get hasHeardSound(): boolean {
    return this.loudest > 0;
  }

  measurePCM16Chunk(chunk: Uint8Array): ProbeReading {
    const step = this.detector.push(chunk);
    this.chunkCount++;
    this.loudest = Math.max(this.loudest, step.loudness);
    this.utterance.push(...step.chunks);

    const isFaint = this.loudest < faintLevelThreshold;
    const meter = {
      level: meterLevelFor(step.loudness),
      isLevelLow: this.chunkCount >= faintHintAfterChunks && this.hasHeardSound && isFaint,
      isSpeechDetected: step.type === 'started' || step.type === 'continued',
    };
    if (!this.hasHeardSound && this.chunkCount >= silentMicrophoneChunks) return { meter, problem: 'silent' };
    // Speech under way at chunk 120 may finish. A cough before that does not restart the count.
    if (step.type === 'waiting' && this.chunkCount >= nothingHeardAfterChunks) {
      return { meter, problem: isFaint ? 'too-quiet' : 'nothing-heard' };
    }
    if (step.type !== 'ended') return { meter };

    // Empties the buffer too, so a cough is not put before the next utterance.
    const utterance = this.utterance.splice(0);
    return step.isLongEnough ? { meter, utterance } : { meter };
  }
}

function meterLevelFor(loudness: number): number {
  // Zero loudness gives minus infinity, which clamps to 0. For 0.0158 it is about -36, so the
  // level is 24 / 48 = 0.5.
  const decibels = 20 * Math.log10(loudness);
  return clamp01((decibels - meterFloorDecibels) / (meterCeilingDecibels - meterFloorDecibels));
}
