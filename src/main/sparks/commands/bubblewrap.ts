import { join } from 'node:path';
import { desktop } from '@platform/desktop';
import { isWithin, realPathOrSelf } from '../workspace/workspacePaths';
import { detailsOf, entriesOf, skippedFolderNames } from '../workspace/workspaceTree';
import { foldersAbove, linuxSecretPaths, pavuDataFolders } from './secretPaths';

const dotEnvName = /^\.env(?:\..+)?$/;
/** Bubblewrap hides paths, not patterns, so .env files have to be found before each command, and quickly. */
const maximumSearchedFolders = 20_000;

/**
 * The whole machine as the user sees it. In a process namespace of its own, a command can neither read Pavu's
 * environment from /proc nor leave anything running, and without capabilities it cannot lift a cover, even as root.
 */
const isolation = [
  '--dev-bind',
  '/',
  '/',
  '--unshare-pid',
  '--proc',
  '/proc',
  '--die-with-parent',
  '--cap-drop',
  'ALL',
];

/** Bubblewrap's options for what the macOS profile says: everything is allowed, except the secrets. */
export async function bubblewrapOptions(realWorkspace: string): Promise<string[]> {
  const home = realPathOrSelf(desktop().app.folder('home'));
  const named = [...linuxSecretPaths.map((path) => join(home, path)), ...pavuDataFolders()].map(realPathOrSelf);
  const dotEnvFiles = await findDotEnvFiles(home, new Set([...named, realWorkspace]));
  const { folders, files } = await sortByKind(outermost([...named, ...dotEnvFiles]));
  const pinned = foldersAbove(
    [...folders, ...files].filter((path) => named.includes(path)),
    home,
  );
  return [
    ...isolation,
    // A mount point cannot be renamed.
    ...pinned.flatMap((folder) => ['--bind', folder, folder]),
    // Passable but not readable, for a workspace that lies inside.
    ...folders.flatMap((folder) => ['--perms', '0111', '--tmpfs', folder]),
    // A read-only bind forbids devices, so opening the file is refused rather than giving nothing.
    ...files.flatMap((file) => ['--ro-bind', '/dev/null', file]),
    ...['--bind', realWorkspace, realWorkspace],
    ...folders.flatMap((folder) => ['--remount-ro', folder]),
    ...['--chdir', realWorkspace],
  ];
}

/** Nearest to the home folder first. One that lies directly in it is no project's, and is not meant. */
async function findDotEnvFiles(home: string, unsearched: ReadonlySet<string>): Promise<string[]> {
  const found: string[] = [];
  const folders = [home];
  for (const folder of folders) {
    for (const entry of await entriesOf(folder)) {
      const path = join(folder, entry.name);
      if (entry.isFile() && dotEnvName.test(entry.name) && folder !== home) found.push(path);
      const isSearched = entry.isDirectory() && !skippedFolderNames.has(entry.name) && !unsearched.has(path);
      if (isSearched && folders.length < maximumSearchedFolders) folders.push(path);
    }
  }
  return found;
}

function outermost(paths: string[]): string[] {
  return [...new Set(paths)].filter((path) => !paths.some((other) => other !== path && isWithin(other, path)));
}

/** What does not exist is left out: covering it would create it in the user's home folder. */
async function sortByKind(paths: string[]): Promise<{ folders: string[]; files: string[] }> {
  const details = await Promise.all(paths.map(detailsOf));
  return {
    folders: paths.filter((_, index) => details[index]?.isDirectory()),
    files: paths.filter((_, index) => details[index]?.isFile()),
  };
}
