/*
 * Keeps episodes by adding the SQL of their table to what ItemTable shares. Deletion is soft: the
 * row stays without its two texts, and isLive hides it from the selects of ItemTable. Inserting
 * and deleting each touch both the row and the word index, so the caller has to wrap them in a
 * transaction.
 */
import type { DatabaseSync } from 'node:sqlite';
import { jsonText } from '@common/fieldSchemas';
import type { MemoryEpisode } from '@common/memory/memoryRecords';
import { z } from 'zod';
import { clampTimelineLimit } from '../memoryInput';
import { episodeSchema } from '../recordSchemas';
import { episodeEmbeddingText } from '../vectors';
import { ItemTable } from './itemTable';

const isLive = 'deleted_at IS NULL';
/**
 * A stored list that is not an array of strings reads as an empty one, so that it does not fail
 * the whole select.
 */
const storedTools = jsonText(z.array(z.string())).catch([]);

export class EpisodeTable extends ItemTable<MemoryEpisode> {
  constructor(database: DatabaseSync) {
    super(database, {
      name: 'episodes',
      idPrefix: 'e',
      columns: `id, occurred_at AS occurredAt, app_name AS appName, user_text AS userText,
        pavu_text AS pavuText, tools_used AS toolsUsed`,
      isLive,
      row: episodeSchema.extend({ toolsUsed: storedTools }),
      searchText: ({ userText, pavuText, appName }) => `${userText} ${pavuText} ${appName ?? ''}`,
      embeddingText: episodeEmbeddingText,
    });
  }

  insert(episode: MemoryEpisode): void {
    const { id, occurredAt, appName, userText, pavuText, toolsUsed } = episode;
    this.run(
      'INSERT INTO episodes (id, occurred_at, app_name, user_text, pavu_text, tools_used) VALUES (?, ?, ?, ?, ?, ?)',
      [id, occurredAt, appName, userText, pavuText, JSON.stringify(toolsUsed)],
    );
    this.index(episode);
  }

  delete(id: string): void {
    // The row stays so that isIdTaken still finds its id and unusedId does not give it out again.
    this.run("UPDATE episodes SET deleted_at = ?, user_text = '', pavu_text = '' WHERE id = ?", [Date.now(), id]);
    this.unindex(id);
  }

  countLive(): number {
    // Unlike select, count does not add isLive itself.
    return this.count(isLive);
  }

  /** Newest first. */
  latest(limit: number): MemoryEpisode[] {
    return this.select({ orderBy: 'occurred_at DESC, rowid DESC', limit });
  }

  /**
   * Later than the time, not at it. Without a limit, select passes -1, which SQLite reads as no
   * limit.
   */
  since(timestampMs: number, limit?: number): MemoryEpisode[] {
    return this.select({ where: 'occurred_at > ?', values: [timestampMs], orderBy: 'occurred_at, rowid', limit });
  }

  timeline(from: number, to: number, limit: number): MemoryEpisode[] {
    return this.select({
      where: 'occurred_at BETWEEN ? AND ?',
      values: [from, to],
      orderBy: 'occurred_at, rowid',
      limit: clampTimelineLimit(limit),
    });
  }
}
