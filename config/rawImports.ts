import { readFileSync } from 'node:fs';
import { registerHooks } from 'node:module';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { layerAliases } from './layerAliases.ts';

/** The address of a relative or aliased import, or null for a package. */
export function projectURL(specifier: string, parentURL: string | undefined): URL | null {
  if (specifier.startsWith('.')) return new URL(specifier, parentURL);
  const [, alias, rest = '', query = ''] = specifier.match(/^(@\w+)\/([^?]+)(.*)/) ?? [];
  const folder = Object.entries(layerAliases).find(([name]) => name === alias)?.[1];
  return folder ? new URL(query, pathToFileURL(resolve(folder, rest))) : null;
}

/** Gives code that runs unbundled the `?raw` imports that Vite gives the rest. */
export function allowRawImports(): void {
  registerHooks({
    resolve(specifier, context, nextResolve) {
      const url = specifier.endsWith('?raw') && projectURL(specifier, context.parentURL);
      return url ? { url: url.href, shortCircuit: true } : nextResolve(specifier, context);
    },
    load(url, context, nextLoad) {
      if (!url.endsWith('?raw')) return nextLoad(url, context);
      const text = readFileSync(new URL(url), 'utf8');
      return { format: 'module', source: `export default ${JSON.stringify(text)};`, shortCircuit: true };
    },
  });
}
