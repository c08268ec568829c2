import { join } from 'node:path';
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
