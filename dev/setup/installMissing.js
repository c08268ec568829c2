// Plain JavaScript with no packages: it runs first, on whatever Node the machine has.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('../..', import.meta.url));

const forRunning = ['chromium', 'fonts-inter', 'fonts-noto-color-emoji', 'bubblewrap', 'zsh'];
const forTests = ['espeak-ng', 'xvfb', 'xauth', 'libxtst6', 'libxt6', 'libxkbcommon-x11-0', 'procps'];
const forTestsElsewhere = {
  darwin: `The journeys need Chrome or Chromium, and those that speak are skipped without espeak-ng:
  brew install --cask google-chrome
  brew install espeak-ng`,
  win32: `The journeys run in Chrome or Edge. Those that speak are skipped without espeak-ng on the PATH:
  winget install eSpeak-NG.eSpeak-NG
Tests of symbolic links are skipped unless Developer Mode is on.`,
};

/** What installers print goes to standard error, so that standard output stays the command's own. */
function succeeds(commandLine) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  return spawnSync(commandLine, { cwd: root, env, shell: true, stdio: ['ignore', 2, 2] }).status === 0;
}

function run(commandLine) {
  if (!succeeds(commandLine)) process.exit(1);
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
}

/** The package `node` fetches its program for this system, which puts it first on the PATH of npm's scripts. */
function installNode() {
  const hasNode = ['node', 'node.exe'].some((name) => existsSync(`${root}node_modules/node/bin/${name}`));
  if (hasNode || succeeds('npm rebuild node')) return;

  const wanted = Number.parseInt(readManifest('').devDependencies.node, 10);
  const failure = `Node ${wanted} could not be installed for this project`;
  if (Number.parseInt(process.versions.node, 10) >= wanted) {
    console.error(`${failure}, so this machine's own ${process.version} is used.`);
    return;
  }
  console.error(`${failure}, and this machine has ${process.version}. Install Node ${wanted} or newer, and try again.`);
  process.exit(1);
}

/** With the names that they stand in for, since a later release renames some libraries. */
function installedDebianPackages() {
  // biome-ignore lint/suspicious/noTemplateCurlyInString: these are dpkg's own placeholders
  const format = '--showformat=${db:Status-Status} ${Package} ${Provides}\n';
  const lines = spawnSync('dpkg-query', ['--show', format], { encoding: 'utf8' }).stdout.split('\n');
  return new Set(lines.filter((line) => line.startsWith('installed ')).flatMap((line) => line.split(/[ ,]+/)));
}

function installDebianPackages(wanted) {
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

/** Where it cannot install them itself. On a Mac and a PC, Pavu under Electron needs nothing more. */
function nameSystemPackages(wanted, isForTests) {
  if (process.platform === 'linux') {
    console.error(`This needs your system's packages for what Debian calls: ${wanted.join(' ')}`);
  } else if (isForTests && spawnSync('espeak-ng', ['--version']).status !== 0) {
    console.error(forTestsElsewhere[process.platform]);
  }
}

const isForTests = process.argv.includes('--tests');
const systemPackages = isForTests ? [...forRunning, ...forTests] : forRunning;
installNpmPackages();
installNode();
if (process.platform === 'linux' && existsSync('/etc/debian_version')) installDebianPackages(systemPackages);
else nameSystemPackages(systemPackages, isForTests);
