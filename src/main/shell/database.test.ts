/*
 * Spoils a sound database file from a given byte on, then checks that `openDatabase` gives an
 * empty database at the same path and keeps the spoiled bytes beside it.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { expect, it, onTestFinished } from 'vitest';
import { openDatabase } from './database';

// The header of a SQLite file takes its first 100 bytes, so the second row leaves it whole and
// damages what follows.
it.each([
  ['header', 0],
  ['list of tables', 100],
])('starts afresh beside a file that is damaged from its %s on', (_part, offset) => {
  const folder = temporaryFolder();
  const path = join(folder, 'notes.db');
  const sound = openDatabase(path);
  sound.exec('CREATE TABLE notes (body TEXT)');
  // Closing moves the write-ahead log into the main file, so the bytes read next hold the table.
  sound.close();
  const damaged = readFileSync(path).fill('x', offset);
  writeFileSync(path, damaged);

  const database = openDatabase(path);
  onTestFinished(() => database.close());

  expect(database.prepare('SELECT name FROM sqlite_schema').all()).toEqual([]);
  const [aside = ''] = readdirSync(folder).filter((name) => /damaged-\d+$/.test(name));
  expect(readFileSync(join(folder, aside))).toEqual(damaged);
});
