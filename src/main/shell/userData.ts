import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { errorMessage } from '@common/errors';
import { desktop } from '@platform/desktop';
import { writeFileAtomically } from './atomicFile';

/** The mode of a file that only its owner may read or write. */
export const ownerOnly = 0o600;

export function userDataPath(...names: string[]): string {
  return join(desktop().app.folder('userData'), ...names);
}

/** For credentials and a user's cloud data. */
export function writePrivateJson(path: string, value: unknown): void {
  writeFileAtomically(path, JSON.stringify(value), ownerOnly);
}

/** For clearing up in the middle of work that must go on, such as a sign-out, whatever holds the file open. */
export function discardFile(path: string): void {
  try {
    rmSync(path, { force: true });
  } catch (error) {
    console.warn('⚠️ Could not remove a file:', errorMessage(error));
  }
}
