/*
 * Gathers the parts that talk to Electron, Node and the native input libraries into a single
 * `Desktop`. Some parts are module-level objects, while others are made by the calls below, and
 * those calls matter: `electronApp()` appends a switch and registers listeners, so a second form
 * would register them twice. Building the form loads neither native input library, since the hook
 * waits for its first start and the synthesis for its first action.
 */
import type { Desktop } from '../desktop';
import { NativeInputHook } from '../nativeInput/nativeInputHook';
import { nativeSynthesis } from '../nativeInput/nativeSynthesis';
import { nodeProcesses } from '../node/processes';
import { electronApp, electronPower, electronSecrets } from './electronApp';
import { electronDisplays } from './electronDisplays';
import { electronImages } from './electronImages';
import {
  electronClipboard,
  electronDialogs,
  electronLinks,
  electronNotifications,
  electronPermissions,
} from './electronSystem';
import { electronUpdates } from './electronUpdates';
import { electronMessaging, electronWindows } from './electronWindows';

/** The form that ships. It decides nothing: every rule lives above `Desktop`, where it runs in both forms. */
export function createElectronDesktop(): Desktop {
  // A platform other than macOS and Windows counts as Linux, so `freebsd` becomes `linux`.
  return {
    os: process.platform === 'darwin' || process.platform === 'win32' ? process.platform : 'linux',
    app: electronApp(),
    windows: electronWindows,
    messaging: electronMessaging,
    displays: electronDisplays,
    images: electronImages,
    inspector: null,
    inputHook: new NativeInputHook(),
    synthesis: nativeSynthesis(),
    clipboard: electronClipboard,
    dialogs: electronDialogs,
    links: electronLinks,
    notifications: electronNotifications,
    power: electronPower(),
    permissions: electronPermissions,
    secrets: electronSecrets,
    processes: nodeProcesses,
    updates: electronUpdates(),
  };
}
