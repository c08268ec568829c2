import { join } from 'node:path';
import { build as buildInstallers, type Configuration, type Platform } from 'electron-builder';
import { build } from 'vite';
import { bundlesOf } from '../bundles';
import { projectPath } from '../layerAliases';
import { builderConfiguration } from './builderConfiguration';
import type { ReleaseSettings } from './releaseSettings';

/** Builds the bundles anew, apart from those of development, and makes the installers for this system. */
export async function packageApp(
  { builtInVariables, updateFeedURL }: ReleaseSettings,
  outputFolder: string,
  { targets, overrides }: { targets?: ReturnType<Platform['createTarget']>; overrides?: Configuration } = {},
): Promise<string[]> {
  const bundleFolder = join(outputFolder, 'bundles');
  await Promise.all(
    bundlesOf('electron', { outFolder: bundleFolder, builtInVariables }).map((config) => build(config)),
  );
  return buildInstallers({
    projectDir: projectPath(''),
    config: { ...builderConfiguration({ bundleFolder, outputFolder, updateFeedURL }), ...overrides },
    targets,
    publish: 'never',
  });
}
