import { fileURLToPath } from 'node:url';

const folder = (path: string) => fileURLToPath(new URL(`../${path}`, import.meta.url));

/** The `paths` of tsconfig.base.json, for the bundler and the test runner. */
export const layerAliases = {
  '@common': folder('src/common'),
  '@bridge': folder('src/bridge'),
  '@platform': folder('src/platform'),
  '@main': folder('src/main'),
  '@renderer': folder('src/renderer'),
  '@dev': folder('dev'),
};
