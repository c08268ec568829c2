import { build } from 'vite';
import type { Plugin } from 'vitest/config';
import { layerAliases } from './layerAliases.ts';

const query = '?script';

/** A module and all that it imports as one expression, whose value is the module's exports. */
export async function bundleScript(entry: string): Promise<string> {
  const result = await build({
    configFile: false,
    envDir: false,
    publicDir: false,
    logLevel: 'warn',
    resolve: { alias: layerAliases },
    build: { write: false, minify: false, target: 'es2023', lib: { entry, name: 'script', formats: ['iife'] } },
  });
  const [bundle] = [result].flat();
  if (!bundle || !('output' in bundle)) throw new Error(`${entry} gave no bundle`);
  return `(() => {\n'use strict';\n${bundle.output[0].code}\nreturn script;\n})()`;
}

/** `import source from './module.ts?script'` gives the text of that bundle, for another engine to run. */
export function scriptImports(): Plugin {
  return {
    name: 'script-imports',
    enforce: 'pre',
    // The test runner's cache looks only at the entry's own text, and would miss a change to what it imports.
    configureVitest({ defineCacheKeyGenerator }) {
      defineCacheKeyGenerator(({ id }) => (id.endsWith(query) ? false : undefined));
    },
    async load(id) {
      if (!id.endsWith(query)) return null;
      return `export default ${JSON.stringify(await bundleScript(id.slice(0, -query.length)))};`;
    },
  };
}
