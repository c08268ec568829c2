import { mkdtempSync, realpathSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';

/** An empty folder that is removed when the running test ends. */
export function temporaryFolder(): string {
  // Only the native form also expands the short names of Windows.
  const folder = realpathSync.native(mkdtempSync(join(tmpdir(), 'pavu-test-')));
  onTestFinished(() => remove(folder));
  return folder;
}

function remove(folder: string): void {
  try {
    rmSync(folder, { recursive: true, force: true });
  } catch (error) {
    // Windows does not remove an open file, and a store keeps its database open for as long as the process lives.
    if (process.platform !== 'win32') throw error;
  }
}
