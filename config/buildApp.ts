import { existsSync, globSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import type { Form } from './bundles';
import { projectPath } from './layerAliases';

const sources = ['src/**/*', 'config/*', 'resources/**/*', 'package.json'];

/** Builds what one form needs into out/, unless no source has changed since the last time. */
export async function buildApp(form: Form): Promise<void> {
  const stamp = projectPath(`out/${form}.built`);
  const lastChange = globSync(sources, { cwd: projectPath('') })
    .reduce((latest, path) => Math.max(latest, statSync(projectPath(path)).mtimeMs), 0)
    .toString();
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lastChange) return;

  const [{ build }, { bundlesOf }] = await Promise.all([import('vite'), import('./bundles')]);
  await Promise.all(bundlesOf(form).map((config) => build(config)));
  writeFileSync(stamp, lastChange);
}
