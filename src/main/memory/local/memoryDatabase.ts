/*
 * Opens the file, then applies the schema and the migrations in one transaction, the schema first
 * because migrate expects its tables to exist.
 */
import type { DatabaseSync } from 'node:sqlite';
import { inTransaction, openDatabase } from '@main/shell/database';
import schema from './schema.sql?raw';

const renamedEventKinds = {
  'fact.added': 'fact.created',
  'fact.forgotten': 'fact.deleted',
  'procedure.forgotten': 'procedure.deleted',
  'episode.forgotten': 'episode.deleted',
};

/** Opens a new or an older database and brings it up to date. */
export function openMemoryDatabase(path: string): DatabaseSync {
  const database = openDatabase(path);
  inTransaction(database, () => {
    database.exec(schema);
    migrate(database);
  });
  return database;
}

function migrate(database: DatabaseSync): void {
  const hasRetiredReason = database
    .prepare("SELECT 1 FROM pragma_table_info('facts') WHERE name = 'retired_reason'")
    .get();
  // SQLite refuses to add a column that is already there, and this runs at every opening.
  if (!hasRetiredReason) database.exec('ALTER TABLE facts ADD COLUMN retired_reason TEXT');

  const rename = database.prepare('UPDATE memory_events SET kind = ? WHERE kind = ?');
  // Once renamed, no row matches the former kind, so repeating this changes nothing.
  for (const [formerKind, kind] of Object.entries(renamedEventKinds)) rename.run(kind, formerKind);
}
