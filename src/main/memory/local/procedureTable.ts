/*
 * Keeps procedures in the general item table, which is told here which columns to read, which rows
 * are live and which texts stand for a row in search. Each write changes the row first and the
 * word index after it, so a new way of writing must do both.
 */
import type { DatabaseSync } from 'node:sqlite';
import type { MemoryProcedure } from '@common/memory/memoryRecords';
import { isSameTitle } from '../memoryInput';
import { procedureSchema } from '../recordSchemas';
import { procedureEmbeddingText } from '../vectors';
import { ItemTable } from './itemTable';

/**
 * Deleting leaves the row in place, so live rows are told apart by this condition alone.
 */
const isLive = 'deleted_at IS NULL';

export class ProcedureTable extends ItemTable<MemoryProcedure> {
  constructor(database: DatabaseSync) {
    super(database, {
      name: 'procedures',
      idPrefix: 'p',
      columns: 'id, title, steps, app_name AS appName, updated_at AS updatedAt',
      isLive,
      row: procedureSchema,
      // Without the fallback, a procedure with no app would be found by the word "null".
      searchText: ({ title, steps, appName }) => `${title} ${steps} ${appName ?? ''}`,
      embeddingText: procedureEmbeddingText,
    });
  }

  /** A row that is there already keeps its title. */
  save(procedure: MemoryProcedure): void {
    const { id, title, steps, appName, updatedAt } = procedure;
    // A changed row loses its vector, since that was made from the former steps. A new row takes
    // `updatedAt` as its creation time too.
    this.run(
      `INSERT INTO procedures (id, title, steps, app_name, created_at, updated_at) VALUES (?, ?, ?, ?, ?, ?)
       ON CONFLICT (id) DO UPDATE SET steps = excluded.steps, app_name = excluded.app_name,
         updated_at = excluded.updated_at, embedding = NULL`,
      [id, title, steps, appName, updatedAt, updatedAt],
    );
    // The former words go first, or the procedure would still be found by steps it no longer has.
    this.unindex(id);
    this.index(procedure);
  }

  delete(id: string): void {
    // The steps are emptied as well as marked deleted, while the title stays in the row.
    this.run("UPDATE procedures SET deleted_at = ?, steps = '' WHERE id = ?", [Date.now(), id]);
    this.unindex(id);
  }

  /** Compared here because SQLite knows the letter case of English only. */
  withTitle(title: string): MemoryProcedure | undefined {
    return this.select({}).find((procedure) => isSameTitle(procedure.title, title));
  }

  countLive(): number {
    return this.count(isLive);
  }

  latest(limit: number): MemoryProcedure[] {
    // Of rows updated in the same millisecond, the one inserted last comes first.
    return this.select({ orderBy: 'updated_at DESC, rowid DESC', limit });
  }

  changedSince(sinceMs: number): MemoryProcedure[] {
    // Oldest first, and a row updated exactly at `sinceMs` is left out.
    return this.select({ where: 'updated_at > ?', values: [sinceMs], orderBy: 'updated_at, rowid' });
  }
}
