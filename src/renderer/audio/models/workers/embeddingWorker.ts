/*
 * Runs the embedding model inside its worker and returns one `Float32Array` per text, in order.
 * Padding brings the texts of a batch to one token length, and truncation shortens those beyond
 * the tokenizer's limit.
 */
import { AutoModel, AutoTokenizer, type Tensor } from '@huggingface/transformers';
import { serveModel } from './serveModel';

serveModel<string[], Float32Array[]>(async ({ modelId, device, dtype }) => {
  const tokenizer = await AutoTokenizer.from_pretrained(modelId);
  const model = await AutoModel.from_pretrained(modelId, { device, dtype });
  return async (texts) => {
    const output: { sentence_embedding: Tensor } = await model(tokenizer(texts, { padding: true, truncation: true }));
    const rows: number[][] = output.sentence_embedding.tolist();
    return rows.map((row) => Float32Array.from(row));
  };
});
