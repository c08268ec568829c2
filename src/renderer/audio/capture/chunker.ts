/*
 * Collects samples in one reused buffer and passes each full one on as PCM16, within the `push`
 * that fills it.
 */
import { convertFloatSamplesToPCM16 } from '@common/voice/pcm';

/**
 * At 100 ms a chunk this means 16,000 samples a second.
 */
const samplesPerOutgoingChunk = 1600;

/** Regroups the graph's small blocks into chunks of 100 ms. */
export class Chunker {
  private readonly pendingFloatSamples = new Float32Array(samplesPerOutgoingChunk);
  private pendingCount = 0;

  constructor(private readonly onChunk: (pcm16Data: Uint8Array) => void) {}

  push(block: Float32Array): void {
    for (const sample of block) {
      this.pendingFloatSamples[this.pendingCount++] = sample;
      if (this.pendingCount === samplesPerOutgoingChunk) this.flush();
    }
  }

  /** Sends what is waiting, however short. */
  flush(): void {
    if (this.pendingCount === 0) return;
    const chunk = convertFloatSamplesToPCM16(this.pendingFloatSamples.subarray(0, this.pendingCount));
    // The count is reset before the callback, so that one that throws or pushes again leaves or
    // finds an empty buffer.
    this.pendingCount = 0;
    this.onChunk(chunk);
  }
}
