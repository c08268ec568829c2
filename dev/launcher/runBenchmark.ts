import { spawnSync } from 'node:child_process';
import { globSync } from 'node:fs';
import { basename } from 'node:path';
import { projectPath } from '../../config/layerAliases';

const allNames = globSync(projectPath('bench/*.ts'))
  .map((path) => basename(path, '.ts'))
  .sort();
const askedNames = process.argv.slice(2);

if (askedNames.some((name) => !allNames.includes(name))) {
  console.error(`Usage: npm run bench [-- NAME...]\nThe benchmarks: ${allNames.join(', ')}`);
  process.exit(1);
}

// Each has a process of its own, so that none inherits another's heap and one that fails spares the rest.
for (const name of askedNames.length > 0 ? askedNames : allNames) {
  const script = projectPath(`bench/${name}.ts`);
  const { status } = spawnSync(process.execPath, [...process.execArgv, script], { stdio: 'inherit' });
  if (status !== 0) process.exitCode = 1;
}
