import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

interface Need {
  what: string;
  /** Whether a Mac or a PC has it. */
  isMet(): boolean;
}

const isPosix = () => process.platform !== 'win32';

const needs = {
  fileModes: { what: 'file modes, which Windows does not have', isMet: isPosix },
  posixPaths: { what: 'paths as macOS and Linux write them', isMet: isPosix },
  namedPipes: { what: 'mkfifo, which Windows does not have', isMet: isPosix },
  links: { what: 'symbolic links, which Windows allows only in Developer Mode', isMet: canMakeLinks },
  speech: { what: 'espeak-ng on the PATH', isMet: () => spawnSync('espeak-ng', ['--version']).status === 0 },
  bubblewrap: { what: 'the bubblewrap sandbox, which only Linux has', isMet: () => false },
  xvfb: { what: 'Xvfb, which only Linux has', isMet: () => false },
} satisfies Record<string, Need>;

export type MachineNeed = keyof typeof needs;

/**
 * The arguments for a test's `skip`: whether to skip, and why.
 * On Linux the set-up installs all of these, so there a missing one fails the test.
 */
export function lacks(name: MachineNeed): [isLacking: boolean, reason: string] {
  const need: Need = needs[name];
  return [process.platform !== 'linux' && !need.isMet(), `needs ${need.what}`];
}

function canMakeLinks(): boolean {
  const folder = mkdtempSync(join(tmpdir(), 'pavu-link-'));
  try {
    symlinkSync('target', join(folder, 'link'));
    return true;
  } catch {
    // The refusal is the answer.
    return false;
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}
