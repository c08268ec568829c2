import { secondMs } from '@common/durations';
import type { EmbeddingPurpose } from '@common/voice/audioProtocol';
import type { NewEpisode, NewProcedure } from './memoryStore';

/** Short, because a turn waits for it. */
export const queryEmbeddingTimeoutMs = 1.5 * secondMs;

/** One vector of unit length for each text, or `null` when there are none to be had. Never fails. */
export type EmbedTexts = (
  texts: string[],
  purpose: EmbeddingPurpose,
  timeoutMs: number,
) => Promise<Float32Array[] | null>;

/** Both have unit length, so their dot product is the cosine. */
export function cosineSimilarity(vectorA: Float32Array, vectorB: Float32Array): number {
  let product = 0;
  // Four at a time, which the processor works out side by side. A recall spends half of its time here.
  for (let index = 0; index < vectorA.length; index += 4) {
    product +=
      (vectorA[index] ?? 0) * (vectorB[index] ?? 0) +
      (vectorA[index + 1] ?? 0) * (vectorB[index + 1] ?? 0) +
      (vectorA[index + 2] ?? 0) * (vectorB[index + 2] ?? 0) +
      (vectorA[index + 3] ?? 0) * (vectorB[index + 3] ?? 0);
  }
  return product;
}

/** Copies, since the bytes may lie unaligned in a larger buffer. */
export function vectorFromBytes(bytes: Uint8Array): Float32Array {
  return new Float32Array(new Uint8Array(bytes).buffer);
}

export function bytesOfVector(vector: Float32Array): Uint8Array {
  return new Uint8Array(vector.buffer, vector.byteOffset, vector.byteLength);
}

export function procedureEmbeddingText({ title, steps }: NewProcedure): string {
  return `${title}: ${steps}`;
}

export function episodeEmbeddingText({ appName, userText }: NewEpisode): string {
  return appName ? `In ${appName}: ${userText}` : userText;
}
