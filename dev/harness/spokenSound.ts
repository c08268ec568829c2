import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** The words as a WAV file, in the voice of espeak-ng. */
export function spokenSound(words: string): Uint8Array {
  const folder = mkdtempSync(join(tmpdir(), 'pavu-sound-'));
  const file = join(folder, 'words.wav');
  try {
    execFileSync('espeak-ng', ['--stdin', '-w', file], { input: words });
    return new Uint8Array(readFileSync(file));
  } finally {
    rmSync(folder, { recursive: true });
  }
}
