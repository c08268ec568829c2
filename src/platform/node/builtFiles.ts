import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { PageSource } from '../api/windows';

/** A path under the build's folder. The main script and all its chunks lie in one folder directly below it. */
export function builtFile(relativePath: string): string {
  return join(import.meta.dirname, '..', relativePath);
}

export function pageURL({ page, query = {}, serverURL }: PageSource): string {
  const url = serverURL
    ? new URL(`${serverURL.replace(/\/$/, '')}/${page}.html`)
    : pathToFileURL(builtFile(`renderer/${page}.html`));
  for (const [name, value] of Object.entries(query)) url.searchParams.set(name, value);
  return url.href;
}
