import { existsSync, readdirSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { userDataPath } from '@main/shell/userData';
import { desktop } from '@platform/desktop';
import { isWithin, realPathOrSelf } from '../workspace/workspacePaths';

/** Where a cloud that runs on this computer keeps memory, places and tasks. */
const standInFolder = '.pavu';

/** The name of any profile's data folder, as the source of a pattern. */
export const profileFolderName = 'Pavu(-[^/]+)?';

/** Keys and credentials, relative to the home folder. */
const credentialPaths = [
  '.ssh',
  '.gnupg',
  '.aws',
  '.azure',
  '.kube',
  '.docker',
  '.config/gh',
  '.config/gcloud',
  '.config/op',
  '.netrc',
  '.npmrc',
  '.pypirc',
  '.git-credentials',
  '.password-store',
];

export const macSecretPaths = [
  ...credentialPaths,
  standInFolder,
  'Library/Keychains',
  'Library/Cookies',
  'Library/Mail',
  'Library/Messages',
  'Library/Safari',
  'Library/Application Support/Google',
  'Library/Application Support/Arc',
  'Library/Application Support/BraveSoftware',
  'Library/Application Support/Firefox',
  'Library/Application Support/Microsoft Edge',
  'Library/Application Support/1Password',
  'Library/Group Containers',
];

/** The same kinds of things, also where Linux keeps them. */
export const linuxSecretPaths = [
  ...macSecretPaths,
  '.local/share/keyrings',
  '.thunderbird',
  '.mozilla',
  '.config/google-chrome',
  '.config/chromium',
  '.config/BraveSoftware',
  '.config/microsoft-edge',
  '.config/1Password',
];

/** The real paths of all that Pavu keeps, for this profile and for the others. */
export function pavuDataFolders(): string[] {
  const { app } = desktop();
  const appData = app.folder('appData');
  const isProfile = new RegExp(`^${profileFolderName}$`, 'i');
  const profiles = (existsSync(appData) ? readdirSync(appData) : []).filter((name) => isProfile.test(name));
  const folders = [
    userDataPath(),
    join(app.folder('home'), standInFolder),
    ...profiles.map((name) => join(appData, name)),
  ];
  return [...new Set(folders.map(realPathOrSelf))];
}

/**
 * The folders between the home folder and the secrets, outermost first. They must keep their names: after
 * `mv ~/.config ~/elsewhere`, no denial would fit what lies inside.
 */
export function foldersAbove(secretPaths: readonly string[], homeFolder: string): string[] {
  const chainTo = (folder: string): string[] =>
    folder !== homeFolder && isWithin(homeFolder, folder) ? [...chainTo(dirname(folder)), folder] : [];
  return [...new Set(secretPaths.flatMap((path) => chainTo(dirname(path))))];
}
