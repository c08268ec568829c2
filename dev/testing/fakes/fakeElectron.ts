// Stands in for the module "electron" as far as a start and a quit reach, and refuses what Electron refuses on the way.
import { EventEmitter } from 'node:events';
import { statSync } from 'node:fs';
import { setImmediate } from 'node:timers/promises';
import type { Rect } from '@common/geometry/rect';

const isMac = process.platform === 'darwin';
const display = { x: 0, y: 0, width: 1440, height: 900 };
const folders = new Map<string, string>();

/** What a person at this machine would see. */
export const machine = { isReady: false, isInDock: isMac, hasTray: false, windows: [] as BrowserWindow[] };

function requireReady(name: string): void {
  if (!machine.isReady) throw new Error(`${name} cannot be used before the app is ready`);
}

/** Any member that is not given is a method that does nothing. */
function afterReady<Members extends object>(name: string, members: Members): Members {
  return new Proxy(members, {
    get(given, member) {
      requireReady(name);
      return Reflect.get(given, member) ?? (() => {});
    },
  });
}

const dock = {
  show: async () => void Object.assign(machine, { isInDock: true }),
  hide: () => void Object.assign(machine, { isInDock: false }),
  isVisible: () => machine.isInDock,
};

export const app = Object.assign(new EventEmitter(), {
  isPackaged: true,
  dock: isMac ? dock : undefined,
  commandLine: { appendSwitch() {} },
  getVersion: () => '1.0.0',
  setName() {},
  setAppUserModelId: isMac ? undefined : () => {},
  getPath: (name: string) => folders.get(name),
  setPath: (name: string, path: string) => void folders.set(name, path),
  requestSingleInstanceLock: () => true,
  whenReady: () => setImmediate().then(() => void Object.assign(machine, { isReady: true })),
  quit() {
    const request = new Event('before-quit', { cancelable: true });
    app.emit('before-quit', request);
    if (!request.defaultPrevented) app.emit('quit');
  },
});

export class BrowserWindow extends EventEmitter {
  readonly id = machine.windows.push(this);
  readonly webContents = Object.assign(new EventEmitter(), {
    id: this.id,
    isDestroyed: () => this.isDestroyed(),
    isCrashed: () => false,
    send: (_channel: string, ...values: unknown[]) => void structuredClone(values),
    setWindowOpenHandler() {},
    setIgnoreMenuShortcuts(isIgnored: boolean) {
      this.isMenuIgnored = isIgnored;
    },
    isMenuIgnored: false,
  });
  url = '';
  state: 'hidden' | 'shown' | 'destroyed' = 'hidden';

  constructor({ webPreferences }: { webPreferences: { preload: string } }) {
    super();
    requireReady('BrowserWindow');
    if (app.isPackaged) statSync(webPreferences.preload);
  }

  async loadURL(url: string): Promise<void> {
    statSync(new URL(url));
    await setImmediate();
    this.url = url;
    this.webContents.emit('did-finish-load');
    this.emit('ready-to-show');
  }

  show(): void {
    this.state = 'shown';
  }

  destroy(): void {
    this.state = 'destroyed';
    this.emit('closed');
  }

  isDestroyed = () => this.state === 'destroyed';
  getBounds = (): Rect => display;
  focus() {}
  setAlwaysOnTop() {}
  setVisibleOnAllWorkspaces() {}
  setContentProtection() {}
}

export class Tray extends EventEmitter {
  constructor() {
    super();
    requireReady('Tray');
    machine.hasTray = true;
  }

  setToolTip() {}
  setContextMenu() {}
  destroy() {}
}

const onlyDisplay = () => ({ id: 1, bounds: display, workArea: display, scaleFactor: 2 });

export const screen = afterReady('screen', {
  getAllDisplays: () => [onlyDisplay()],
  getPrimaryDisplay: onlyDisplay,
  getDisplayNearestPoint: onlyDisplay,
  getCursorScreenPoint: () => ({ x: 10, y: 10 }),
});

const picture = {
  isEmpty: () => false,
  getSize: () => ({ width: 1, height: 1 }),
  resize: (): unknown => picture,
  toPNG: () => Buffer.of(),
};

export const nativeImage = {
  createFromPath: (path: string) => statSync(path) && picture,
  createFromBuffer: () => picture,
};

export const systemPreferences = {
  isTrustedAccessibilityClient: isMac ? () => false : undefined,
  getMediaAccessStatus: () => (isMac ? 'not-determined' : 'granted'),
};

export const ipcMain = Object.assign(new EventEmitter(), {
  handle(channel: string, handler: () => unknown) {
    if (ipcMain.listenerCount(`call ${channel}`) > 0) throw new Error(`A second handler for ${channel}`);
    ipcMain.on(`call ${channel}`, handler);
  },
});

export const Menu = { setApplicationMenu() {}, buildFromTemplate() {} };
export const session = afterReady('session', { defaultSession: afterReady('session', {}) });
export const powerMonitor = afterReady('powerMonitor', {});
export const safeStorage = afterReady('safeStorage', {});

// A first start has no use for these.
export const ClipboardItem = null;
export const Notification = null;
export const clipboard = null;
export const desktopCapturer = null;
export const dialog = null;
export const shell = null;
export const webContents = null;
