/*
 * Opens one SQLite database and gives its connection to the tables for facts, procedures and
 * episodes and to the change log, so that work on several of them can run in one `transaction`.
 * Documents have no table class of their own and are read and written here by id.
 */
import type { DatabaseSync } from 'node:sqlite';
import { inTransaction } from '@main/shell/database';
import { ChangeLog } from './changeLog';
import { EpisodeTable } from './episodeTable';
import { FactTable } from './factTable';
import { openMemoryDatabase } from './memoryDatabase';
import { ProcedureTable } from './procedureTable';

/** One open memory database. */
export class MemoryTables {
  readonly facts: FactTable;
  readonly procedures: ProcedureTable;
  readonly episodes: EpisodeTable;
  readonly log: ChangeLog;
  private readonly database: DatabaseSync;

  constructor(path: string) {
    this.database = openMemoryDatabase(path);
    this.facts = new FactTable(this.database);
    this.procedures = new ProcedureTable(this.database);
    this.episodes = new EpisodeTable(this.database);
    this.log = new ChangeLog(this.database);
  }

  transaction<Result>(work: () => Result): Result {
    return inTransaction(this.database, work);
  }

  /**
   * An empty document comes back as an empty string; `null` means that there is no row.
   */
  readDocument(id: string): string | null {
    const row = this.database.prepare('SELECT body FROM documents WHERE id = ?').get(id);
    return row ? String(row.body) : null;
  }

  writeDocument(id: string, body: string, updatedAt: number): void {
    this.database
      .prepare('INSERT OR REPLACE INTO documents (id, body, updated_at) VALUES (?, ?, ?)')
      .run(id, body, updatedAt);
  }

  /** Deletes everything, also from the file's free pages and from the write-ahead log. */
  wipe(): void {
    this.transaction(() => {
      for (const table of [this.facts, this.procedures, this.episodes]) table.clear();
      this.database.exec('DELETE FROM documents; DELETE FROM memory_events');
    });
    // SQLite refuses VACUUM inside a transaction, so this must stay after the deletes. The
    // checkpoint comes last because the rebuilt pages may still be in the log, which it then cuts
    // to zero length.
    this.database.exec('VACUUM; PRAGMA wal_checkpoint(TRUNCATE)');
  }

  close(): void {
    this.database.close();
  }
}
