import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import type { Settings } from '@common/shell/settings';
import { readBrowserSettings } from '@platform/browser/settings';

export type Form = 'electron' | 'browser';

/** Where the app will keep its data. The launcher has to know before there is an app to ask. */
export function dataFolderFor(form: Form, platform = process.platform): string {
  const { PAVU_PROFILE } = process.env;
  return join(appDataFolder(form, platform), PAVU_PROFILE ? `Pavu-${PAVU_PROFILE}` : 'Pavu');
}

function appDataFolder(form: Form, platform: NodeJS.Platform): string {
  if (form === 'browser') return join(readBrowserSettings().homeFolder ?? homedir(), '.config');
  if (platform === 'darwin') return join(homedir(), 'Library', 'Application Support');
  if (platform === 'win32') return process.env.APPDATA || join(homedir(), 'AppData', 'Roaming');
  return process.env.XDG_CONFIG_HOME || join(homedir(), '.config');
}

/** The stand-in has no brain, so a new profile's setup opens on the own key. One that exists is left as it is. */
export function chooseOwnKeyIfNew(dataFolder: string): void {
  const path = join(dataFolder, 'settings.json');
  if (existsSync(path)) return;
  const settings: Partial<Settings> = { preferredBrainId: 'anthropic-key' };
  mkdirSync(dataFolder, { recursive: true });
  writeFileSync(path, JSON.stringify(settings));
}
