import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** Sets only what the environment lacks, so the real environment wins, and an earlier file wins over a later one. */
export function loadDotEnvFileIfPresent(folder: string): void {
  for (const line of readLines(join(folder, '.env'))) {
    const separator = line.indexOf('=');
    if (line.startsWith('#') || separator < 1) continue;
    const value = line.slice(separator + 1).trim();
    process.env[line.slice(0, separator).trim()] ??= value.replace(/^['"]|['"]$/g, '');
  }
}

function readLines(path: string): string[] {
  try {
    return readFileSync(path, 'utf8')
      .split('\n')
      .map((line) => line.trim());
  } catch {
    // The file is optional.
    return [];
  }
}
