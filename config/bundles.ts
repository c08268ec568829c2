import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { type InlineConfig, mergeConfig } from 'vite';
import { contentPolicy } from './contentPolicy';
import { layerAliases, projectPath } from './layerAliases';
import { scriptImports } from './scriptImports';

/** These load native or WebAssembly files from beside their code, so they ship as packages. The rest is bundled. */
const shippedPackages = Object.keys(JSON.parse(readFileSync(projectPath('package.json'), 'utf8')).dependencies);

function bundle(outDir: string, config: InlineConfig): InlineConfig {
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
      outDir,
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

export interface BuildOptions {
  outFolder?: string;
  /** Environment variables that hold wherever the app finds none of that name. */
  builtInVariables?: Record<string, string>;
}

const defaultOutFolder = projectPath('out');

function mainScript(form: Form, { outFolder, builtInVariables }: Required<BuildOptions>): InlineConfig {
  return bundle(join(outFolder, form === 'electron' ? 'main' : 'browserMain'), {
    plugins: [scriptImports()],
    ssr: { noExternal: true, external: ['electron', 'playwright-core', ...shippedPackages] },
    define: { 'process.env.PAVU_BUILT_IN_VARIABLES': JSON.stringify(JSON.stringify(builtInVariables)) },
    build: {
      ssr: projectPath(`src/entry/${form}.ts`),
      sourcemap: true,
      rolldownOptions: { output: { chunkFileNames: '[name]-[hash].js' } },
    },
  });
}

export const pages = (outFolder = defaultOutFolder) =>
  bundle(join(outFolder, 'renderer'), {
    root: projectPath('src/renderer'),
    plugins: [react(), tailwindcss(), contentPolicy()],
    // The page server would find the workers' packages only once they run, and then reload every page.
    optimizeDeps: { entries: ['*.html', '**/*Worker.ts'] },
    worker: { format: 'es', rolldownOptions: { checks: { pluginTimings: false } } },
    build: { rolldownOptions: { input: globSync('src/renderer/*.html', { cwd: projectPath('') }).map(projectPath) } },
  });

const bridgeScript = (outFolder: string) =>
  bundle(join(outFolder, 'bridge'), {
    build: {
      lib: { entry: projectPath('src/bridge/preload.ts'), formats: ['cjs'], fileName: () => 'preload.cjs' },
      rolldownOptions: { external: ['electron'] },
    },
  });

const injectedScript = (outFolder: string) =>
  bundle(join(outFolder, 'injected'), {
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

const displayPage = (outFolder: string) =>
  bundle(join(outFolder, 'display'), {
    root: projectPath('src/platform/browser/display'),
    build: { rolldownOptions: { input: projectPath('src/platform/browser/display/display.html') } },
  });

export function bundlesOf(
  form: Form,
  { outFolder = defaultOutFolder, builtInVariables = {} }: BuildOptions = {},
): InlineConfig[] {
  const ownBundles = form === 'electron' ? [bridgeScript] : [injectedScript, displayPage];
  return [mainScript(form, { outFolder, builtInVariables }), ...[pages, ...ownBundles].map((make) => make(outFolder))];
}
