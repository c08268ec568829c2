import { globSync } from 'node:fs';
import { basename } from 'node:path';
import { pathToFileURL } from 'node:url';
import { projectPath } from '../../config/layerAliases';

const names = globSync(projectPath('bench/*.ts')).map((path) => basename(path, '.ts'));
// The benchmark sees only its own arguments.
const [name = ''] = process.argv.splice(2, 1);

if (!names.includes(name)) {
  console.error(`Usage: npm run bench -- NAME\nThe benchmarks: ${names.sort().join(', ')}`);
  process.exit(1);
}
await import(pathToFileURL(projectPath(`bench/${name}.ts`)).href);
