import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { createRequire } from 'node:module';
import { minuteMs } from '@common/durations';
import { projectPath } from '../../config/layerAliases';

const downloadLimitMinutes = 10;

/** Where Electron's program is, after downloading it if need be; null when that fails. */
export function electronProgram(packageFolder = projectPath('node_modules/electron')): string | null {
  // A program of the user's own choosing needs no download.
  if (!process.env.ELECTRON_OVERRIDE_DIST_PATH && !download(packageFolder)) return null;
  return String(createRequire(import.meta.url)(packageFolder));
}

/** The package's installer ends at once when the program is there. Its progress and its errors go to the terminal. */
function download(packageFolder: string): boolean {
  if (!existsSync(`${packageFolder}/path.txt`)) {
    console.log(`Downloading Electron's program, once. This may take up to ${downloadLimitMinutes} minutes…`);
  }
  const { status, error } = spawnSync(process.execPath, [`${packageFolder}/install.js`], {
    stdio: ['ignore', 'inherit', 'inherit'],
    timeout: downloadLimitMinutes * minuteMs,
  });
  if (status === 0) return true;
  const reason = error ? `did not finish (${error.message})` : 'failed, for the reason above';
  console.log(`Electron's download ${reason}. Pavu runs in Chromium this time, on a pretend desktop.`);
  return false;
}
