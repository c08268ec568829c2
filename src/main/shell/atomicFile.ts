import { randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

/** Writes under a temporary name and renames, so that a crash leaves the old file or the new one, never half of one. */
export function writeFileAtomically(path: string, content: string | Uint8Array, mode?: number): void {
  const temporaryPath = `${path}.${randomUUID()}.tmp`;
  // Windows refuses to make the root of a drive even though it is there, and a user may save to one.
  if (!existsSync(dirname(path))) mkdirSync(dirname(path), { recursive: true });
  try {
    writeFileSync(temporaryPath, content, { mode, flush: true });
    renameSync(temporaryPath, path);
  } catch (error) {
    rmSync(temporaryPath, { force: true });
    throw error;
  }
}
