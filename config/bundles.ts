import { globSync, readFileSync } from 'node:fs';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { type InlineConfig, mergeConfig } from 'vite';
import { contentPolicy } from './contentPolicy';
import { layerAliases, projectPath } from './layerAliases';
import { scriptImports } from './scriptImports';

/** These load native or WebAssembly files from beside their code, so they ship as packages. The rest is bundled. */
const shippedPackages = Object.keys(JSON.parse(readFileSync(projectPath('package.json'), 'utf8')).dependencies);

function bundle(outFolder: string, config: InlineConfig): InlineConfig {
  const shared: InlineConfig = {
    configFile: false,
    envDir: false,
    publicDir: false,
    logLevel: 'warn',
    root: projectPath(''),
    base: './',
    cacheDir: projectPath('.cache/vite'),
    resolve: { alias: layerAliases },
    build: {
      outDir: projectPath(`out/${outFolder}`),
      emptyOutDir: true,
      target: 'esnext',
      minify: false,
      modulePreload: false,
      reportCompressedSize: false,
      chunkSizeWarningLimit: Number.POSITIVE_INFINITY,
      rolldownOptions: { checks: { pluginTimings: false } },
    },
  };
  return mergeConfig(shared, config);
}

export type Form = 'electron' | 'browser';

function mainScript(form: Form): InlineConfig {
  return bundle(form === 'electron' ? 'main' : 'browserMain', {
    plugins: [scriptImports()],
    ssr: { noExternal: true, external: ['electron', 'playwright-core', ...shippedPackages] },
    define: {
      'process.env.PAVU_BUILT_IN_ANALYTICS_KEY': JSON.stringify(
        (form === 'electron' && process.env.POSTHOG_API_KEY) || '',
      ),
    },
    build: {
      ssr: projectPath(`src/entry/${form}.ts`),
      sourcemap: true,
      rolldownOptions: { output: { chunkFileNames: '[name]-[hash].js' } },
    },
  });
}

export const pages = () =>
  bundle('renderer', {
    root: projectPath('src/renderer'),
    plugins: [react(), tailwindcss(), contentPolicy()],
    worker: { format: 'es' },
    build: { rolldownOptions: { input: globSync(projectPath('src/renderer/*.html')) } },
  });

const bridgeScript = () =>
  bundle('bridge', {
    build: {
      lib: { entry: projectPath('src/bridge/preload.ts'), formats: ['cjs'], fileName: () => 'preload.cjs' },
      rolldownOptions: { external: ['electron'] },
    },
  });

const injectedScript = () =>
  bundle('injected', {
    resolve: { alias: { electron: projectPath('src/platform/browser/injected/electronRenderer.ts') } },
    build: {
      lib: {
        entry: projectPath('src/platform/browser/injected/main.ts'),
        name: 'injected',
        formats: ['iife'],
        fileName: () => 'injected.js',
      },
    },
  });

const displayPage = () =>
  bundle('display', {
    root: projectPath('src/platform/browser/display'),
    build: { rolldownOptions: { input: projectPath('src/platform/browser/display/display.html') } },
  });

export function bundlesOf(form: Form): InlineConfig[] {
  return [mainScript(form), pages(), ...(form === 'electron' ? [bridgeScript()] : [injectedScript(), displayPage()])];
}
