import { defineConfig } from 'vitest/config';
import { layerAliases } from './config/layerAliases.ts';
import { scriptImports } from './config/scriptImports.ts';

export default defineConfig({
  cacheDir: '.cache/vitest',
  plugins: [scriptImports()],
  resolve: { alias: layerAliases },
  test: {
    include: ['{src,dev,config}/**/*.test.{ts,tsx}'],
    setupFiles: ['dev/testing/patientSandbox.ts', 'dev/testing/americanLocale.ts'],
    silent: 'passed-only',
    restoreMocks: true,
    unstubEnvs: true,
    unstubGlobals: true,
    testTimeout: 30_000,
    // Long enough for a busy machine; a poll ends as soon as it holds.
    expect: { poll: { timeout: 20_000, interval: 10 } },
  },
});
