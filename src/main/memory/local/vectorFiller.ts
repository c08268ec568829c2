import { minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { EmbedTexts } from '../vectors';
import type { ItemTable, MemoryItem } from './itemTable';
import type { MemoryTables } from './memoryTables';

const documentEmbeddingTimeoutMs = minuteMs;
const backfillRowsPerTable = 200;
const backfillBatchSize = 16;

/** Gives rows their vectors after they are stored. Until then, or if that fails, they are found by their words. */
export class VectorFiller {
  private isBackfilling = false;

  constructor(private readonly embedTexts: EmbedTexts) {}

  /** Whether the items got their vectors. Never fails. */
  async embedAndStore<Item extends MemoryItem>(table: ItemTable<Item>, items: Item[]): Promise<boolean> {
    const texts = items.map((item) => table.embeddingText(item));
    const vectors = await this.embedTexts(texts, 'document', documentEmbeddingTimeoutMs);
    try {
      for (const [index, item] of items.entries()) {
        const vector = vectors?.[index];
        if (!vector) return false;
        table.storeVector(item, vector);
      }
      return true;
    } catch (error) {
      console.warn('⚠️ Could not store a memory vector:', errorMessage(error));
      return false;
    }
  }

  /** Ends at the first batch that gets no vectors; what is left waits for the next start. */
  async backfillMissingEmbeddings({ facts, procedures, episodes }: MemoryTables): Promise<void> {
    if (this.isBackfilling) return;
    this.isBackfilling = true;
    try {
      const tables: ItemTable<MemoryItem>[] = [facts, procedures, episodes];
      for (const table of tables) {
        const items = table.withoutVector(backfillRowsPerTable);
        while (items.length > 0) {
          if (!(await this.embedAndStore(table, items.splice(0, backfillBatchSize)))) return;
        }
      }
    } finally {
      this.isBackfilling = false;
    }
  }
}
