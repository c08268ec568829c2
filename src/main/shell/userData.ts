import { join } from 'node:path';
import { type Desktop, desktop } from '@platform/desktop';
import { writeFileAtomically } from './atomicFile';

const ownerOnly = 0o600;

export function userDataPath(...names: string[]): string {
  return join(desktop().app.folder('userData'), ...names);
}

/** For credentials and a user's cloud data. */
export function writePrivateJson(path: string, value: unknown): void {
  writeFileAtomically(path, JSON.stringify(value), ownerOnly);
}

/** A value made on first use and kept for as long as the installed desktop: the whole run, or one test. */
export function oncePerDesktop<Value extends object>(make: () => Value): () => Value {
  const values = new WeakMap<Desktop, Value>();
  return () => {
    const value = values.get(desktop()) ?? make();
    values.set(desktop(), value);
    return value;
  };
}
