/*
 * Loads three folders in turn into a stubbed environment: one without a `.env` file, one with a
 * line of each kind, and one that tries to set `URL` again.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { expect, it, vi } from 'vitest';
import { loadDotEnvFileIfPresent } from './dotEnv';

it('reads plain assignments and never overrides what is set', () => {
  const environment = { SET: 'real', EMPTY: '' };
  vi.stubGlobal('process', { ...process, env: environment });
  // `EMPTY` counts as set although its text is empty. `QUOTED` loses its spaces, the carriage
  // return and one quote at each end, even though the two differ. `URL` is split at its first `=`
  // only and keeps the `#`.
  const lines = ['SET=file', 'EMPTY=file', ` QUOTED = "a b'\r`, 'URL=a=b#c', '# OFF=1', 'no separator', '=nameless'];

  loadDotEnvFileIfPresent(temporaryFolder());
  for (const text of [lines.join('\n'), 'URL=second file']) {
    const folder = temporaryFolder();
    writeFileSync(join(folder, '.env'), text);
    loadDotEnvFileIfPresent(folder);
  }
  expect(environment).toEqual({ SET: 'real', EMPTY: '', QUOTED: 'a b', URL: 'a=b#c' });
});
