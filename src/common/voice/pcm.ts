import { clamp, sum } from '../numbers';

/** All captured sound is mono at this rate, as signed 16-bit little-endian samples. */
export const captureSampleRate = 16_000;
export const bytesPerSample = 2;

/** The cloud voices send the same kind of samples at this rate. */
export const cloudSpeechSampleRate = 24_000;

const fullScale = 32_768;

export function convertFloatSamplesToPCM16(samples: Float32Array): Uint8Array<ArrayBuffer> {
  const view = new DataView(new ArrayBuffer(samples.length * bytesPerSample));
  samples.forEach((sample, index) => {
    const clamped = clamp(sample, -1, 1);
    view.setInt16(index * bytesPerSample, clamped * (clamped < 0 ? fullScale : fullScale - 1), true);
  });
  return new Uint8Array(view.buffer);
}

/** An odd last byte is ignored. */
export function convertPCM16ToFloatSamples(pcm16Data: Uint8Array): Float32Array<ArrayBuffer> {
  const view = new DataView(pcm16Data.buffer, pcm16Data.byteOffset, pcm16Data.byteLength);
  const samples = new Float32Array(Math.floor(pcm16Data.byteLength / bytesPerSample));
  for (let index = 0; index < samples.length; index++) {
    samples[index] = view.getInt16(index * bytesPerSample, true) / fullScale;
  }
  return samples;
}

export function computeRootMeanSquare(samples: Float32Array): number {
  const sumOfSquares = samples.reduce((total, sample) => total + sample * sample, 0);
  return Math.sqrt(sumOfSquares / (samples.length || 1));
}

export function rootMeanSquareOfPCM16(pcm16Data: Uint8Array): number {
  return computeRootMeanSquare(convertPCM16ToFloatSamples(pcm16Data));
}

export function peakLevelOfPCM16(pcm16Data: Uint8Array): number {
  return convertPCM16ToFloatSamples(pcm16Data).reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0);
}

/** The chunks in order, in a buffer that holds nothing else. */
export function joinChunks(chunks: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
  const joined = new Uint8Array(sum(chunks.map((chunk) => chunk.byteLength)));
  let offset = 0;
  for (const chunk of chunks) {
    joined.set(chunk, offset);
    offset += chunk.byteLength;
  }
  return joined;
}
