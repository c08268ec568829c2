import { existsSync } from 'node:fs';
import { posix } from 'node:path';
import { escapeRegExp } from '@common/text';
import { writeFileAtomically } from '@main/shell/atomicFile';
import { oncePerDesktop } from '@main/shell/oncePerDesktop';
import { userDataPath } from '@main/shell/userData';
import { desktop } from '@platform/desktop';
import { realPathOrSelf } from '../workspace/workspacePaths';
import { foldersAbove, macSecretPaths, pavuDataFolders, profileFolderName } from './secretPaths';

const sandboxProfile = '(version 1)\n(allow default)\n';

const profileState = oncePerDesktop(() => ({ isWritten: false }));

/** The path of the macOS sandbox profile. Each run of the app writes it anew, so an old or edited one never lasts. */
export function ensureSandboxProfile(): string {
  const path = userDataPath('agents', 'command-sandbox.sb');
  if (profileState().isWritten && existsSync(path)) return path;
  writeFileAtomically(path, sandboxProfile + secretDenials());
  profileState().isWritten = true;
  return path;
}

/** The last rule that matches wins, so the workspace stays open whatever it holds. */
function secretDenials(): string {
  const homeFolder = realPathOrSelf(desktop().app.folder('home'));
  const appDataFolder = realPathOrSelf(desktop().app.folder('appData'));
  const deniedPaths = [...macSecretPaths.map((path) => posix.join(homeFolder, path)), ...pavuDataFolders()];
  // Also for a profile that is first used after this file was written.
  const profilesPattern = `^${escapeRegExp(appDataFolder)}/${profileFolderName}(/.*)?$`;
  const dotEnvPattern = String.raw`^${escapeRegExp(homeFolder)}/.*/\.env(\..+)?$`;
  return [
    '',
    '(deny file-read* file-write*',
    ...deniedPaths.map((path) => `  (subpath ${JSON.stringify(path)})`),
    `  (regex ${JSON.stringify(profilesPattern)})`,
    `  (regex ${JSON.stringify(dotEnvPattern)}))`,
    ...foldersAbove(deniedPaths, homeFolder).map(
      (path) => `(deny file-write-unlink (literal ${JSON.stringify(path)}))`,
    ),
    '(allow file-read* file-write* (subpath (param "WORKSPACE")))',
    '',
  ].join('\n');
}
