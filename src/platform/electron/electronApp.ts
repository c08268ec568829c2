/*
 * Adapts Electron's application object, power monitor and safe storage to the interfaces of this
 * platform layer. `electronApp` changes process-wide settings and subscribes to Electron's events
 * as soon as it is called, so it has to run once and before Electron is ready, when command-line
 * switches still count. Events travel one way: Electron's listeners emit on a Node emitter, which
 * is what callers subscribe to. The power events follow the same path but are connected only after
 * readiness.
 */
import { EventEmitter } from 'node:events';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { app, Menu, powerMonitor, safeStorage } from 'electron';
import type { App, AppEvents, FolderName, Power, PowerEvents, Secrets } from '../api/app';
import { relaunchExitCode } from '../node/relaunchExitCode';
import { appId } from './appId';
import { dockIconSwitch } from './dockIcon';

function folder(name: FolderName): string {
  if (name !== 'resources') return app.getPath(name);
  // A packaged app keeps its resources in a folder that Electron reports; a development run takes
  // them from `resources` under the app's own path.
  return app.isPackaged ? process.resourcesPath : join(app.getAppPath(), 'resources');
}

function setUserDataFolder(path: string): void {
  // Electron refuses a folder that does not exist.
  mkdirSync(path, { recursive: true });
  app.setPath('userData', path);
}

function appEvents(): EventEmitter<AppEvents> {
  const events = new EventEmitter<AppEvents>();
  app.on('second-instance', () => events.emit('secondInstance'));
  // Finder starts no second copy but activates the first. With a dock icon, this is only a click on that.
  app.on('activate', () => app.dock?.isVisible() || events.emit('secondInstance'));
  // The event itself is handed on. `emit` runs its listeners synchronously, so one that calls
  // `preventDefault` before its first await can still hold the quit back.
  app.on('before-quit', (event) => events.emit('beforeQuit', event));
  // Electron quits with the last window unless somebody listens.
  app.on('window-all-closed', () => {});
  return events;
}

export function electronApp(): App {
  let isLauncherToRelaunch = false;
  app.commandLine.appendSwitch('autoplay-policy', 'no-user-gesture-required');
  if (process.platform === 'win32') app.setAppUserModelId(app.isPackaged ? appId : process.execPath);

  return {
    version: app.getVersion(),
    isPackaged: app.isPackaged,
    architecture: process.arch,
    osVersion: process.getSystemVersion(),
    executablePath: process.execPath,
    events: appEvents(),
    folder,
    setName: (name) => app.setName(name),
    setUserDataFolder,
    disableFeature: (name) => app.commandLine.appendSwitch('disable-features', name),
    requestSingleInstanceLock: async () => app.requestSingleInstanceLock(),
    whenReady: () => app.whenReady(),
    quit: () => app.quit(),
    // After `relaunch()` in a development run, whatever code is passed gives way to the relaunch
    // code, so `exit(0)` then ends with `relaunchExitCode`. Neither branch of `relaunch` ends the
    // process: the caller still has to quit or exit, and `quit` does not use the flag.
    exit: (code) => app.exit(isLauncherToRelaunch ? relaunchExitCode : code),
    relaunch() {
      // A development run that started itself again would have lost its launcher, and the cloud that it serves.
      if (app.isPackaged) app.relaunch();
      else isLauncherToRelaunch = true;
    },
    stealFocus: () => app.focus({ steal: true }),
    setDockIconVisible: dockIconSwitch(app.dock),
    removeApplicationMenu: () => Menu.setApplicationMenu(null),
  };
}

export function electronPower(): Power {
  const events = new EventEmitter<PowerEvents>();
  // The emitter is returned at once, so callers may subscribe before Electron is ready.
  void app.whenReady().then(() => {
    powerMonitor.on('suspend', () => events.emit('suspend'));
    powerMonitor.on('resume', () => events.emit('resume'));
    powerMonitor.on('lock-screen', () => events.emit('lock-screen'));
    powerMonitor.on('unlock-screen', () => events.emit('unlock-screen'));
  });
  return { events, idleState: (thresholdSeconds) => powerMonitor.getSystemIdleState(thresholdSeconds) };
}

export const electronSecrets: Secrets = {
  isAvailable: () => safeStorage.isAsyncEncryptionAvailable(),
  encrypt: (text) => safeStorage.encryptStringAsync(text),
  // Decryption resolves to an object, and only its text is passed on. A failure rejects, and
  // reaches the caller.
  decrypt: async (encrypted) => (await safeStorage.decryptStringAsync(encrypted)).result,
};
