import { EventEmitter } from 'node:events';
import { type AppUpdater, autoUpdater } from 'electron-updater';
import type { UpdateEvents, Updates } from '../api/app';

export function electronUpdates(): Updates {
  const events = new EventEmitter<UpdateEvents>();
  let client: AppUpdater | null = null;

  function connect(): AppUpdater {
    // Its own logger is the console, where every failure would stand a second time.
    autoUpdater.logger = null;
    autoUpdater.autoDownload = true;
    autoUpdater.autoInstallOnAppQuit = true;
    return autoUpdater
      .on('update-available', ({ version }) => events.emit('available', version))
      .on('download-progress', ({ percent }) => events.emit('progress', percent))
      .on('update-downloaded', ({ version }) => events.emit('downloaded', version))
      .on('update-not-available', () => events.emit('notAvailable'))
      .on('error', ({ message }) => events.emit('failure', message));
  }

  return {
    events,
    check() {
      client ??= connect();
      client
        .checkForUpdates()
        .then((result) => result?.downloadPromise)
        // The client has already reported this failure as its error event.
        .catch(() => {});
    },
    quitAndInstall: () => client?.quitAndInstall(),
  };
}
