/*
 * Turns texts into short vectors of unit length, returned as raw bytes. Each text gets the prefix
 * for its purpose, the shared CPU model embeds the batch in one run, and each row is cut and then
 * scaled.
 */
import type { EmbeddingPurpose } from '@common/voice/audioProtocol';
import { sharedLoad } from './modelLoading';
import { ModelWorker } from './modelWorker';

const embeddingModelId = 'onnx-community/embeddinggemma-300m-ONNX';

/** The model is trained so that the leading dimensions are an embedding of their own. */
const keptDimensions = 256;

const purposePrefixes: Record<EmbeddingPurpose, string> = {
  query: 'task: search result | query: ',
  document: 'title: none | text: ',
};

const loadEmbeddingModel = sharedLoad(async () => {
  console.log('🧠 Loading memory embedding model (EmbeddingGemma)…');
  const model = await ModelWorker.load<string[], Float32Array[]>(
    new Worker(new URL('./workers/embeddingWorker.ts', import.meta.url), { type: 'module' }),
    { modelId: embeddingModelId, device: 'wasm', dtype: 'q8' },
  );
  console.log('🧠 Memory embedding model ready');
  return model;
});

function toUnitLength(vector: Float32Array): Float32Array {
  // A vector of 3 and 4 has length 5 and becomes 0.6 and 0.8. An all-zero vector is divided by 1
  // and stays zero.
  const length = Math.hypot(...vector) || 1;
  return vector.map((value) => value / length);
}

/** For each text, the bytes of its vector. */
export async function embedTexts(texts: string[], purpose: EmbeddingPurpose): Promise<Uint8Array[]> {
  if (texts.length === 0) return [];
  const model = await loadEmbeddingModel();
  const rows = await model.run(texts.map((text) => purposePrefixes[purpose] + text));
  // Cutting comes first because it changes the length. `subarray` still views the whole row, but
  // `map` makes a new array, so the buffer holds just the kept 256 values, 1024 bytes.
  return rows.map((row) => new Uint8Array(toUnitLength(row.subarray(0, keptDimensions)).buffer));
}
