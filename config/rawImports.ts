import { readFileSync } from 'node:fs';
import { registerHooks } from 'node:module';
import { resolve } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { layerAliases } from './layerAliases.ts';

/** The address of a relative or aliased import, or null for a package. */
export function projectURL(specifier: string, parentURL: string | undefined): URL | null {
  if (specifier.startsWith('.')) return new URL(specifier, parentURL);
  const [, alias, rest = '', query = ''] = specifier.match(/^(@\w+)\/([^?]+)(.*)/) ?? [];
  const folder = Object.entries(layerAliases).find(([name]) => name === alias)?.[1];
  return folder ? new URL(query, pathToFileURL(resolve(folder, rest))) : null;
}

/** A hook must answer at once, so the module that it answers with does the bundling. */
function bundlingModule(url: string): string {
  return `import { bundleScript } from ${JSON.stringify(new URL('./scriptImports.ts', import.meta.url))};
    export default await bundleScript(${JSON.stringify(fileURLToPath(url))});`;
}

/** Gives code that runs unbundled the `?raw` and `?script` imports that Vite gives the rest. */
export function allowRawImports(): void {
  registerHooks({
    resolve(specifier, context, nextResolve) {
      const url = /\?(raw|script)$/.test(specifier) && projectURL(specifier, context.parentURL);
      return url ? { url: url.href, shortCircuit: true } : nextResolve(specifier, context);
    },
    load(url, context, nextLoad) {
      if (url.endsWith('?script')) return { format: 'module', source: bundlingModule(url), shortCircuit: true };
      if (!url.endsWith('?raw')) return nextLoad(url, context);
      const text = readFileSync(new URL(url), 'utf8');
      return { format: 'module', source: `export default ${JSON.stringify(text)};`, shortCircuit: true };
    },
  });
}
