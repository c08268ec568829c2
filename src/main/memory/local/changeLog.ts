/*
 * Adds one memory_events row per change, with its details as JSON, and reads them back oldest
 * first. The log starts no transaction of its own: LocalMemoryStore calls it inside the
 * transaction that changes the tables, so both are kept or both undone.
 */
import { randomUUID } from 'node:crypto';
import type { DatabaseSync } from 'node:sqlite';
import { tryParseJson } from '@common/json';
import type { MemoryItemKind } from '@common/memory/memoryRecords';
import type { MemoryEvent } from '../memoryStore';
import { eventSchema } from '../recordSchemas';

type ChangeKind =
  | 'fact.created'
  | 'fact.retired'
  | 'procedure.saved'
  | 'episode.recorded'
  | `${MemoryItemKind}.deleted`
  | 'profile.updated'
  | 'dream.completed';

const deviceId = 'desktop';

/** Every change of memory, written in the transaction of that change. */
export class ChangeLog {
  constructor(private readonly database: DatabaseSync) {}

  append(kind: ChangeKind, payload: object): void {
    this.database
      .prepare('INSERT INTO memory_events (id, kind, payload, device_id, created_at) VALUES (?, ?, ?, ?, ?)')
      .run(randomUUID(), kind, JSON.stringify(payload), deviceId, Date.now());
  }

  /** Leaves nothing of an item in its entries but its id. */
  scrub(id: string): void {
    // The ->> operator raises an error on text that is not JSON, so iif tests it first; otherwise
    // one malformed payload would make every scrub fail.
    this.database
      .prepare("UPDATE memory_events SET payload = ? WHERE iif(json_valid(payload), payload ->> 'id', NULL) = ?")
      .run(JSON.stringify({ id }), id);
  }

  /**
   * The rowid orders entries of the same millisecond. A payload that does not parse comes back as
   * its raw text.
   */
  all(): MemoryEvent[] {
    return this.database
      .prepare(
        'SELECT id, kind, payload, device_id AS deviceName, created_at AS createdAt FROM memory_events ORDER BY created_at, rowid',
      )
      .all()
      .map((row) => eventSchema.parse({ ...row, payload: tryParseJson(String(row.payload)) ?? row.payload }));
  }
}
