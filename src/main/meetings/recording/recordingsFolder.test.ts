/*
 * Checks, on a fake desktop, that a recording's path stays inside the folder whatever its id
 * holds, and that cleanup goes by age and spares folders.
 */
import { mkdirSync, readdirSync, utimesSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { dayMs } from '@common/durations';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { beforeEach, expect, it } from 'vitest';
import { cleanupStale, recordingPath, recordingsDirectory } from './recordingsFolder';

beforeEach(() => void installFakeDesktop());

// The percent sign is escaped as well, so the id "%2f" becomes "%252f" and can't share a file with
// an id that holds a real slash.
it.each([
  ['m_1a-2.B', 'm_1a-2.B.webm'],
  ['../settings', '..%2fsettings.webm'],
  ['..\\C:x', '..%5cC%3ax.webm'],
  ['%2f', '%252f.webm'],
])('keeps the id %s inside the folder as %s', (id, name) => {
  expect([dirname(recordingPath(id)), basename(recordingPath(id))]).toEqual([recordingsDirectory(), name]);
});

it('deletes only files older than a week', async () => {
  // Runs before this test has made anything: a folder that can't be read counts as empty.
  await cleanupStale();
  const folder = recordingsDirectory();
  mkdirSync(join(folder, 'folder'), { recursive: true });
  for (const [name, days] of Object.entries({ 'old.webm': 9, 'old.json': 9, 'recent.webm': 6, folder: 9 })) {
    if (name !== 'folder') writeFileSync(join(folder, name), '');
    const time = new Date(Date.now() - days * dayMs);
    utimesSync(join(folder, name), time, time);
  }
  await cleanupStale();
  // The subfolder is nine days old too, but only plain files are deleted.
  expect(readdirSync(folder).sort()).toEqual(['folder', 'recent.webm']);
});
