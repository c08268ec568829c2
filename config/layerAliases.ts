import { fileURLToPath } from 'node:url';

export const projectPath = (path: string) => fileURLToPath(new URL(`../${path}`, import.meta.url));

/** The `paths` of tsconfig.base.json, for the bundler and the test runner. */
export const layerAliases = {
  '@common': projectPath('src/common'),
  '@bridge': projectPath('src/bridge'),
  '@platform': projectPath('src/platform'),
  '@main': projectPath('src/main'),
  '@renderer': projectPath('src/renderer'),
  '@dev': projectPath('dev'),
};
