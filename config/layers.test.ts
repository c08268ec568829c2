import { spawnSync } from 'node:child_process';
import { copyFileSync, mkdirSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { expect, test } from 'vitest';
import { projectPath } from './layerAliases';

const imports: [folder: string, imported: string, isAllowed: boolean][] = [
  ['common', 'node:fs', false],
  ['common', '@bridge/operations', false],
  ['bridge', '@platform/desktop', false],
  ['bridge', '@common/text', true],
  ['platform/browser', 'electron', false],
  ['platform/electron', 'electron', true],
  ['platform/electron', '@main/shell/timing', false],
  ['main/shell', '../../renderer/shared/icons', false],
  ['main/shell', '@platform/electron/electronApp', false],
  ['main/shell', '../../platform/browser/stage', false],
  ['main/shell', '@dev/cloud/standInCloud', false],
  ['main/shell', '@platform/desktop', true],
  ['renderer/overlay', '@main/shell/timing', false],
  ['renderer/overlay', 'node:path', false],
  ['renderer/overlay', '@bridge/operations', true],
  ['entry', '@dev/cloud/standInCloud', false],
];

test('the lint fails on an import across a forbidden layer, and on no other', () => {
  const project = temporaryFolder();
  for (const name of ['biome.json', '.gitignore']) copyFileSync(projectPath(name), join(project, name));
  const cases = imports.map(([folder, imported, isAllowed], index) => {
    const file = `src/${folder}/case${index}.ts`;
    mkdirSync(dirname(join(project, file)), { recursive: true });
    writeFileSync(join(project, file), `import '${imported}';\n`);
    return { file, folder, imported, isAllowed };
  });

  const lint = [projectPath('node_modules/@biomejs/biome/bin/biome'), 'lint', '--reporter=github'];
  const { status, stdout } = spawnSync(process.execPath, lint, { cwd: project, encoding: 'utf8' });

  const refusals = stdout.split('\n').filter((line) => line.includes('noRestrictedImports'));
  const isRefused = (file: string) => refusals.some((line) => line.includes(basename(file)));
  expect(cases.filter(({ file, isAllowed }) => isRefused(file) === isAllowed)).toEqual([]);
  expect(status).toBe(1);
});
