// Plain JavaScript with no packages: it runs first, on whatever Node the machine has.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('../..', import.meta.url));

const forRunning = ['chromium', 'fonts-inter', 'fonts-noto-color-emoji', 'bubblewrap', 'zsh'];
const forTests = ['espeak-ng', 'xvfb', 'xauth', 'libxtst6', 'libxt6', 'libxkbcommon-x11-0'];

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
  if (!Object.entries({ ...dependencies, ...devDependencies }).every(isInstalled))
    run('npm ci --include=dev --no-audit --no-fund');
}

function installDebianPackages(wanted) {
  if (!existsSync('/etc/debian_version')) return;
  const status = (name) => spawnSync('dpkg-query', ['--status', name], { encoding: 'utf8' }).stdout;
  const missing = wanted.filter((name) => !status(name).includes('install ok installed'));
  if (missing.length === 0) return;

  const install = `apt-get install -y --no-install-recommends ${missing.join(' ')}`;
  if (process.getuid() === 0) run(`apt-get update && ${install}`);
  else console.error(`Some system packages are missing. Install them with:\n  sudo ${install}`);
}

installNpmPackages();
installDebianPackages(process.argv.includes('--tests') ? [...forRunning, ...forTests] : forRunning);
