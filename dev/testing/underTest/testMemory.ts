import { LocalMemoryStore } from '@main/memory/local/localMemoryStore';
import { MemoryTables } from '@main/memory/local/memoryTables';
import type { EmbedTexts } from '@main/memory/vectors';
import { onTestFinished } from 'vitest';

/** A real, empty store for the running test. Without an embedder it recalls by words alone. */
export function testMemoryStore(
  embedTexts: EmbedTexts = async () => null,
  path = ':memory:',
  onWroteOffline?: () => void,
): LocalMemoryStore {
  const tables = new MemoryTables(path);
  const store = new LocalMemoryStore(tables, embedTexts, onWroteOffline);
  onTestFinished(() => {
    store.stop();
    tables.close();
  });
  return store;
}

/** Gives each text a vector whose similarity to every query is the one listed for it, or 0. */
export function embedderWith(similarities: Record<string, number>): EmbedTexts {
  return async (texts, purpose) =>
    texts.map((text) => {
      const similarity = purpose === 'query' ? 1 : (similarities[text] ?? 0);
      const vector = new Float32Array(256);
      vector.set([similarity, Math.sqrt(1 - similarity ** 2)]);
      return vector;
    });
}
