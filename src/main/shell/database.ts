import { existsSync, mkdirSync, renameSync } from 'node:fs';
import { dirname } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { errorMessage } from '@common/errors';

const sqliteCorrupt = 11;
const sqliteNotADatabase = 26;

/**
 * Opens a SQLite file with write-ahead logging, making it and its folder when they are missing.
 * A file too damaged to open is kept under another name, since it would fail every start of the app.
 */
export function openDatabase(path: string): DatabaseSync {
  mkdirSync(dirname(path), { recursive: true });
  try {
    return connect(path);
  } catch (error) {
    if (!isDamage(error)) throw error;
    const asidePath = `${path}.damaged-${Date.now()}`;
    for (const suffix of ['', '-wal', '-shm']) {
      if (existsSync(path + suffix)) renameSync(path + suffix, asidePath + suffix);
    }
    console.warn(`⚠️ Moved a damaged database to ${asidePath}:`, errorMessage(error));
    return connect(path);
  }
}

/** All of the work or none of it. The work must not wait for anything. */
export function inTransaction<Result>(database: DatabaseSync, work: () => Result): Result {
  database.exec('BEGIN');
  try {
    const result = work();
    database.exec('COMMIT');
    return result;
  } catch (error) {
    // After some errors, a full disk among them, SQLite has rolled back by itself.
    if (database.isTransaction) database.exec('ROLLBACK');
    throw error;
  }
}

function connect(path: string): DatabaseSync {
  const database = new DatabaseSync(path);
  try {
    database.exec('PRAGMA journal_mode = WAL');
    return database;
  } catch (error) {
    // Windows does not rename a file that is open.
    database.close();
    throw error;
  }
}

function isDamage(error: unknown): boolean {
  const code = error instanceof Error && 'errcode' in error ? error.errcode : null;
  return code === sqliteCorrupt || code === sqliteNotADatabase;
}
