import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { temporaryFolder } from '../testing/temporaryFolder';
import { loadOwnVariables } from './surroundings';

it("takes Pavu's settings from a .env file, and hands none of its secrets down", () => {
  const folder = temporaryFolder();
  writeFileSync(join(folder, '.env'), 'PAVU_PROFILE=work\nDATABASE_URL=postgres://me:secret@host');
  for (const name of ['PAVU_PROFILE', 'DATABASE_URL']) vi.stubEnv(name, undefined);
  loadOwnVariables(folder);
  expect([process.env.PAVU_PROFILE, process.env.DATABASE_URL]).toEqual(['work', undefined]);
});
