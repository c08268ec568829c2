import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import { app, Menu, powerMonitor, safeStorage } from 'electron';
import type { App, AppEvents, FolderName, Power, PowerEvents, Secrets } from '../api/app';

function folder(name: FolderName): string {
  if (name !== 'resources') return app.getPath(name);
  return app.isPackaged ? process.resourcesPath : join(app.getAppPath(), 'resources');
}

export function electronApp(): App {
  const events = new EventEmitter<AppEvents>();
  app.commandLine.appendSwitch('autoplay-policy', 'no-user-gesture-required');
  app.on('second-instance', () => events.emit('secondInstance'));
  app.on('before-quit', (event) => events.emit('beforeQuit', event));
  // Electron quits with the last window unless somebody listens.
  app.on('window-all-closed', () => {});

  return {
    version: app.getVersion(),
    isPackaged: app.isPackaged,
    architecture: process.arch,
    osVersion: process.getSystemVersion(),
    executablePath: process.execPath,
    events,
    folder,
    setName: (name) => app.setName(name),
    setUserDataFolder: (path) => app.setPath('userData', path),
    requestSingleInstanceLock: async () => app.requestSingleInstanceLock(),
    whenReady: () => app.whenReady(),
    quit: () => app.quit(),
    exit: (code) => app.exit(code),
    relaunch: () => app.relaunch(),
    stealFocus: () => app.focus({ steal: true }),
    setDockIconVisible: (isVisible) => void (isVisible ? app.dock?.show() : app.dock?.hide()),
    removeApplicationMenu: () => Menu.setApplicationMenu(null),
  };
}

export function electronPower(): Power {
  const events = new EventEmitter<PowerEvents>();
  void app.whenReady().then(() => {
    powerMonitor.on('resume', () => events.emit('resume'));
    powerMonitor.on('unlock-screen', () => events.emit('unlock-screen'));
  });
  return { events, idleState: (thresholdSeconds) => powerMonitor.getSystemIdleState(thresholdSeconds) };
}

export const electronSecrets: Secrets = {
  isAvailable: () => safeStorage.isAsyncEncryptionAvailable(),
  encrypt: (text) => safeStorage.encryptStringAsync(text),
  decrypt: async (encrypted) => (await safeStorage.decryptStringAsync(encrypted)).result,
};
