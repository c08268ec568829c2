// Plain JavaScript with no packages: it runs first, on whatever Node the machine has.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('../..', import.meta.url));

const forRunning = ['chromium', 'fonts-inter', 'fonts-noto-color-emoji', 'bubblewrap', 'zsh'];
const forTests = ['espeak-ng', 'xvfb', 'xauth', 'libxtst6', 'libxt6', 'libxkbcommon-x11-0', 'procps'];

/** What installers print goes to standard error, so that standard output stays the command's own. */
function run(commandLine) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  const { status } = spawnSync(commandLine, { cwd: root, env, shell: true, stdio: ['ignore', 2, 2] });
  if (status !== 0) process.exit(status ?? 1);
}

function readManifest(folder) {
  const path = `${root}${folder}package.json`;
  return existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')) : null;
}

function installNpmPackages() {
  const { dependencies, devDependencies } = readManifest('');
  const isInstalled = ([name, version]) => readManifest(`node_modules/${name}/`)?.version === version;
  // An npm that does not know `allowScripts` would run every install script, and some of them download or compile.
  if (!Object.entries({ ...dependencies, ...devDependencies }).every(isInstalled)) {
    run('npm ci --include=dev --ignore-scripts --no-audit --no-fund --loglevel=error');
  }
  const hasNode = ['node', 'node.exe'].some((name) => existsSync(`${root}node_modules/node/bin/${name}`));
  if (!hasNode) run('npm rebuild node');
}

/** With the names that they stand in for, since a later release renames some libraries. */
function installedDebianPackages() {
  // biome-ignore lint/suspicious/noTemplateCurlyInString: these are dpkg's own placeholders
  const format = '--showformat=${db:Status-Status} ${Package} ${Provides}\n';
  const lines = spawnSync('dpkg-query', ['--show', format], { encoding: 'utf8' }).stdout.split('\n');
  return new Set(lines.filter((line) => line.startsWith('installed ')).flatMap((line) => line.split(/[ ,]+/)));
}

function installDebianPackages(wanted) {
  if (!existsSync('/etc/debian_version')) return;
  const installed = installedDebianPackages();
  const missing = wanted.filter((name) => !installed.has(name));
  if (missing.length === 0) return;

  const install = `apt-get install -y --no-install-recommends ${missing.join(' ')}`;
  if (process.getuid() !== 0) {
    console.error(`Some system packages are missing. Install them with:\n  sudo apt-get update && sudo ${install}`);
    return;
  }
  // One unreachable source fails the update, though the packages may all come from another.
  run(`apt-get update; ${install}`);
}

installNpmPackages();
installDebianPackages(process.argv.includes('--tests') ? [...forRunning, ...forTests] : forRunning);
