import { readFileSync } from 'node:fs';
import { join } from 'node:path';

const loadedNames = new Set<string>();

/** These are Pavu's own configuration, which the commands of sparks must not inherit. */
export const namesLoadedFromDotEnv: ReadonlySet<string> = loadedNames;

/** Sets only what the environment lacks, so the real environment wins, and an earlier file wins over a later one. */
export function loadDotEnvFileIfPresent(folder: string): void {
  for (const line of readLines(join(folder, '.env'))) {
    const separator = line.indexOf('=');
    if (line.startsWith('#') || separator < 1) continue;
    const name = line.slice(0, separator).trim();
    if (process.env[name] !== undefined) continue;
    const value = line.slice(separator + 1).trim();
    process.env[name] = value.replace(/^['"]|['"]$/g, '');
    loadedNames.add(name);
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
