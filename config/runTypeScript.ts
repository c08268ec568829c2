// Loaded with `node --import`, this lets Node run the project's TypeScript as it is written.
import { existsSync, readFileSync } from 'node:fs';
import { registerHooks, stripTypeScriptTypes } from 'node:module';
import { allowRawImports, projectURL } from './rawImports.ts';

registerHooks({
  resolve(specifier, context, nextResolve) {
    const url = context.parentURL?.includes('/node_modules/') ? null : projectURL(specifier, context.parentURL);
    const source = url && new URL(`${url}.ts`);
    return nextResolve(source && existsSync(source) ? source.href : specifier, context);
  },
  load(url, context, nextLoad) {
    if (!url.endsWith('.ts')) return nextLoad(url, context);
    const source = stripTypeScriptTypes(readFileSync(new URL(url), 'utf8'), {
      mode: 'transform',
      sourceMap: true,
      sourceUrl: url,
    });
    return { format: 'module', source, shortCircuit: true };
  },
});
allowRawImports();
process.setSourceMapsEnabled(true);
