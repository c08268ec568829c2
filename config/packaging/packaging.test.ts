import { execFileSync } from 'node:child_process';
import {
  existsSync,
  globSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  realpathSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { isBuiltin } from 'node:module';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { minuteMs } from '@common/durations';
import { pageNames } from '@common/pages/pageName';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { extractAll } from '@electron/asar';
import { Arch, Platform } from 'electron-builder';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { projectPath } from '../layerAliases';
import { packageApp } from './packageApp';
import { loadReleaseSettings, readReleaseSettings } from './releaseSettings';

const release = {
  PAVU_API_BASE_URL: 'https://api.release.example/api/v1',
  PAVU_WEB_BASE_URL: 'https://www.release.example',
  PAVU_UPDATE_URL: 'https://updates.release.example',
};

it('makes no release without its addresses', () => {
  expect(() => readReleaseSettings({ ...release, PAVU_WEB_BASE_URL: '', PAVU_UPDATE_URL: 'updates' })).toThrow(
    'PAVU_WEB_BASE_URL, PAVU_UPDATE_URL',
  );
});

it('takes the addresses that the environment lacks from a .env file', () => {
  const folder = temporaryFolder();
  const lines = Object.entries(release).map((variable) => variable.join('='));
  writeFileSync(join(folder, '.env'), lines.join('\n'));
  for (const name of Object.keys(release)) vi.stubEnv(name, undefined);
  vi.stubEnv('PAVU_UPDATE_URL', 'https://other.example');
  expect(loadReleaseSettings(folder)).toMatchObject({
    updateFeedURL: 'https://other.example',
    builtInVariables: { PAVU_API_BASE_URL: release.PAVU_API_BASE_URL },
  });
});

/** Electron's program is a download, so the real packager runs around a file that has only the program's fuses. */
describe('the packaged app', () => {
  const fuseMark = 'dL7pKGdnNz796PbbjQWNKmHXBZaB9tsX\x01\x08';
  const folder = mkdtempSync(join(tmpdir(), 'pavu-package-'));
  const installed = join(folder, 'linux-unpacked');
  const app = join(folder, 'app');
  const filesOf = (pattern: string) => globSync(pattern, { cwd: app }).map((file) => join(app, file));
  const textOf = (file: string) => readFileSync(file, 'utf8');
  const matchesIn = (file: string, pattern: RegExp) =>
    [...textOf(file).matchAll(pattern)].flatMap(([, found]) => found ?? []);

  beforeAll(async () => {
    const electronDist = join(folder, 'electron');
    mkdirSync(join(electronDist, 'resources'), { recursive: true });
    writeFileSync(join(electronDist, 'electron'), `${fuseMark}10110001`);
    // The packager finds no package's own dependencies through a linked node_modules.
    const directories = { app: dirname(realpathSync(projectPath('node_modules'))), output: folder };
    await packageApp(readReleaseSettings({ ...release, OPENAI_API_KEY: 'sk-of-the-developer' }), folder, {
      targets: Platform.LINUX.createTarget('dir', Arch.x64),
      overrides: { electronDist, directories },
    });
    extractAll(join(installed, 'resources/app.asar'), app);
  }, 5 * minuteMs);

  afterAll(() => rmSync(folder, { recursive: true, force: true }));

  it('holds nothing of the development tools, the tests or the browser form', () => {
    // Outside the pages, the bundler heads each module with its path.
    const sources = filesOf('out/**/*.{js,cjs}').flatMap((file) => matchesIn(file, /^\s*\/\/ (\S+\/\S+)$/gm));
    expect(sources).toEqual(expect.arrayContaining(['src/entry/electron.ts', 'src/bridge/preload.ts']));
    const foreign =
      /^(dev|e2e|bench|config)\/|platform\/browser|\.(test|fixture)\.|node_modules\/(playwright|vitest|hono)/;
    expect(sources.filter((source) => foreign.test(source))).toEqual([]);
    const isForeignPage = (file: string) => /tellDesktop|displayHost|standInCloud/.test(textOf(file));
    expect(filesOf('out/renderer/**/*.js').filter(isForeignPage)).toEqual([]);
    expect(
      globSync(['*', 'out/*', '**/*.map'], { cwd: app })
        .map((path) => path.replace('\\', '/'))
        .sort(),
    ).toEqual(['node_modules', 'out', 'out/bridge', 'out/main', 'out/renderer', 'package.json']);
  });

  it('holds every file that the main script and the pages name', () => {
    const { main } = JSON.parse(textOf(join(app, 'package.json')));
    const entries = [main, 'out/bridge/preload.cjs', ...pageNames.map((page) => `out/renderer/${page}.html`)];
    const reference = /["'`(](?:\.\/)?((?:assets\/)?[\w.-]+-[\w-]{8}\.(?:js|css|wasm|woff2|png))["'`)]/g;
    const named = filesOf('out/**/*.{html,js,css}').flatMap((file) =>
      matchesIn(file, reference).map((name) => join(dirname(file), name)),
    );
    expect(named).toEqual(expect.arrayContaining(filesOf('out/renderer/assets/*')));
    const needed = [...entries.map((entry) => join(app, entry)), ...named, join(installed, 'resources/icon.png')];
    expect(needed.filter((file) => !existsSync(file))).toEqual([]);
  });

  it('holds every package that the main script loads, with all that those need', () => {
    const loading = /(?:^import .*from |__require\(|import\.meta\.url\)\()"([^".][^"]*)"/gm;
    const names = new Set(filesOf('out/main/*.js').flatMap((file) => matchesIn(file, loading)));
    const packages = [...names].filter((name) => name !== 'electron' && !isBuiltin(name));
    expect(packages).toContain('uiohook-napi');

    // The native libraries are found but not started: they would want a display, or ask for permissions.
    const program = `process.dlopen = (library) => (library.exports = new Proxy({}, { get: (set, name) => set[name] ?? (() => {}) }));
      for (const name of ${JSON.stringify(packages)}) require(name);
      require('quickjs-emscripten').getQuickJS().then((engine) => console.log(engine.evalCode('6 * 7')));`;
    const env = { ...process.env, NODE_PATH: '', FORCE_COLOR: '0' };
    expect(execFileSync(process.execPath, ['--eval', program], { cwd: app, env, encoding: 'utf8' })).toMatch(/^42$/m);
  });

  it.each([
    ['darwin', { isInDock: true, hasTray: false }],
    ['win32', { isInDock: false, hasTray: true }],
  ])('on %s, greets a new user without a warning and quits', { timeout: 2 * minuteMs }, (platform, presence) => {
    const userData = join(folder, platform);
    const places = [join(app, 'out/main/electron.js'), join(installed, 'resources'), userData];
    const program = ['--import', './config/runTypeScript.ts', 'config/packaging/firstStart.fixture.ts'];
    const options = { cwd: projectPath(''), encoding: 'utf8', stdio: 'pipe', timeout: 2 * minuteMs } as const;
    const output = execFileSync(process.execPath, [...program, ...places, platform], options);

    const seen = JSON.parse(output.trim().split('\n').at(-1) ?? '');
    expect(seen).toEqual({ ...presence, windows: { audio: 'hidden', consent: 'hidden', onboarding: 'shown' } });
    expect(textOf(join(userData, 'pavu.log'))).not.toMatch(/\[(warn|error)\]/);
  });

  it('keeps the native libraries outside the archive', () => {
    const libraries = (cwd: string) => globSync('**/*.{node,dll}', { cwd }).sort();
    expect(libraries(app)).not.toEqual([]);
    expect(libraries(join(installed, 'resources/app.asar.unpacked'))).toEqual(libraries(app));
  });

  it('has its fuses set and its addresses built in, and no other variable of the build', () => {
    expect(textOf(join(installed, 'pavu'))).toBe(`${fuseMark}01001101`);
    expect(textOf(join(installed, 'resources/app-update.yml'))).toContain(release.PAVU_UPDATE_URL);
    const mainScript = textOf(join(app, 'out/main/electron.js'));
    const builtIn = [release.PAVU_API_BASE_URL, release.PAVU_WEB_BASE_URL, 'sk-of-the-developer'];
    expect(builtIn.map((value) => mainScript.includes(value))).toEqual([true, true, false]);
  });
});
