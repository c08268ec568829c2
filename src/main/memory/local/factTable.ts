/*
 * Keeps facts with the span of time in which each held. A fact is current while valid_to is null;
 * retiring it sets that end and a reason but leaves the row, while deleting removes it for good.
 * Since isLive is TRUE here, find and select return retired facts too, and a query for current
 * ones has to ask for that itself.
 */
import type { DatabaseSync } from 'node:sqlite';
import type { MemoryFact } from '@common/memory/memoryRecords';
import { factSchema } from '../recordSchemas';
import { ItemTable } from './itemTable';

export const initialSalience = 0.6;
const salienceGainedByRecall = 0.05;

export class FactTable extends ItemTable<MemoryFact> {
  constructor(database: DatabaseSync) {
    super(database, {
      name: 'facts',
      idPrefix: 'f',
      columns: `id, statement, category, valid_from AS validFrom, valid_to AS validTo,
        retired_reason AS retiredReason, salience, created_at AS createdAt`,
      isLive: 'TRUE',
      row: factSchema,
      searchText: ({ statement, category }) => `${statement} ${category}`,
      embeddingText: ({ statement }) => statement,
    });
  }

  insert(fact: MemoryFact, sourceEpisodeId: string | null = null): void {
    const { id, statement, category, validFrom, validTo, retiredReason, salience, createdAt } = fact;
    this.run(
      `INSERT INTO facts (id, statement, category, valid_from, valid_to, retired_reason, salience, created_at, source_episode_id)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      [id, statement, category, validFrom, validTo, retiredReason, salience, createdAt, sourceEpisodeId],
    );
    this.index(fact);
  }

  /** Whether the fact was current. It never ends before it began. */
  retire(id: string, reason: string, validTo: number): boolean {
    // A fact that began yesterday and is retired as of 30 days ago ends yesterday, with a span of
    // zero length. The test for a null valid_to keeps the first end and reason: retiring again
    // changes 0 rows and gives false.
    const sql = 'UPDATE facts SET valid_to = max(valid_from, ?), retired_reason = ? WHERE id = ? AND valid_to IS NULL';
    return this.run(sql, [validTo, reason, id]) > 0;
  }

  markUsed(id: string, now: number): void {
    // Salience starts at 0.6 and gains 0.05 a time, so about eight recalls bring it to the ceiling
    // of 1.0.
    this.run(
      'UPDATE facts SET access_count = access_count + 1, last_accessed_at = ?, salience = min(1.0, salience + ?) WHERE id = ?',
      [now, salienceGainedByRecall, id],
    );
  }

  delete(id: string): void {
    this.run('DELETE FROM facts WHERE id = ?', [id]);
    this.unindex(id);
  }

  countCurrent(): number {
    return this.count('valid_to IS NULL');
  }

  all(): MemoryFact[] {
    return this.select({ orderBy: 'valid_from, rowid' });
  }

  mostSalient(limit: number): MemoryFact[] {
    return this.select({ where: 'valid_to IS NULL', orderBy: 'salience DESC, created_at DESC, rowid DESC', limit });
  }

  /** The current facts that became true, or were learned, between the two times. */
  newBetween(from: number, to: number, limit: number): MemoryFact[] {
    return this.select({
      where: 'valid_to IS NULL AND (valid_from BETWEEN ? AND ? OR created_at BETWEEN ? AND ?)',
      values: [from, to, from, to],
      orderBy: 'created_at DESC, rowid DESC',
      limit,
    });
  }

  /** The retired facts that held at some time between the two, latest end first. */
  retired(limit: number, from = Number.MIN_SAFE_INTEGER, to = Number.MAX_SAFE_INTEGER): MemoryFact[] {
    // Two spans overlap when each begins before the other ends: a fact that held from day 10 to 20
    // matches the range 15 to 30, as 20 >= 15 and 10 <= 30. Current facts drop out, because a
    // comparison with null is not true. The default bounds let every retired fact through.
    return this.select({
      where: 'valid_to >= ? AND valid_from <= ?',
      values: [from, to],
      orderBy: 'valid_to DESC',
      limit,
    });
  }

  /** A retirement may be dated long before it was made, so the log tells when that was. */
  changedSince(sinceMs: number): MemoryFact[] {
    // Only this finds a fact that was learned last month and retired today with an end of last
    // week, since both its own times lie before sinceMs. Malformed payloads are filtered out
    // because ->> would fail on them.
    const retiredLately =
      "SELECT payload ->> 'id' FROM memory_events WHERE kind = 'fact.retired' AND created_at > ? AND json_valid(payload)";
    return this.select({
      where: `created_at > ? OR valid_to > ? OR id IN (${retiredLately})`,
      values: [sinceMs, sinceMs, sinceMs],
    });
  }
}
