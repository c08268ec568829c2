/*
 * Connects the clipboard, dialogs, links, notifications and permissions to Electron. Results are
 * brought to one convention on the way: a cancelled dialog gives null, and a path that cannot be
 * opened gives a rejected promise. Notifications are the only part with state, a set that keeps
 * them alive while a click may still come.
 */
import { app, ClipboardItem, clipboard, dialog, Notification, shell, systemPreferences } from 'electron';
import type { Clipboard } from '../api/input';
import type { Dialogs, Links, Notifications, Permissions } from '../api/system';
import { blobsOfContent, contentOfItems } from '../node/clipboardFormats';
import { nativeWindowOf } from './electronWindow';

export const electronClipboard: Clipboard = {
  read: async () => contentOfItems(await clipboard.read()),
  async write(content) {
    const blobs = blobsOfContent(content);
    // Content without any format empties the clipboard, so the earlier content does not stay
    // behind.
    if (Object.keys(blobs).length === 0) clipboard.clear();
    else await clipboard.write([new ClipboardItem(blobs)]);
  },
};

export const electronDialogs: Dialogs = {
  async chooseSavePath({ parent, ...options }) {
    const window = nativeWindowOf(parent);
    // With a window the dialog is modal to it. A missing parent, or one whose window has closed,
    // gives a dialog that stands alone.
    const { canceled, filePath } = await (window
      ? dialog.showSaveDialog(window, options)
      : dialog.showSaveDialog(options));
    return canceled || !filePath ? null : filePath;
  },
  async chooseFolder(options) {
    const { canceled, filePaths } = await dialog.showOpenDialog({
      ...options,
      properties: ['openDirectory', 'createDirectory'],
    });
    // The first folder is the answer; an empty list gives null, like a cancelled dialog.
    return canceled ? null : (filePaths[0] ?? null);
  },
};

export const electronLinks: Links = {
  openExternal: (url) => shell.openExternal(url),
  async openPath(path) {
    // Electron resolves to an error message here instead of rejecting, and to an empty text on
    // success.
    const failure = await shell.openPath(path);
    if (failure) throw new Error(failure);
  },
  showInFileManager: (path) => shell.showItemInFolder(path),
  appNameFor: (url) => app.getApplicationNameForProtocol(url),
};

/** A notification that nothing holds is collected, and a click on it is then lost. */
const shownNotifications = new Set<Notification>();

export const electronNotifications: Notifications = {
  show({ title, body, isSilent, onClick }) {
    // Without support the call returns silently, and `onClick` never runs.
    if (!Notification.isSupported()) return;
    const notification = new Notification({ title, body, silent: isSilent });
    shownNotifications.add(notification);
    notification.on('close', ({ reason }) => {
      // One that timed out has only moved to the notification center of Windows, and can be clicked there.
      if (reason !== 'timedOut') shownNotifications.delete(notification);
    });
    notification.on('failed', (_event, error) => {
      shownNotifications.delete(notification);
      console.warn('⚠️ Could not show a notification:', error);
    });
    notification.on('click', () => {
      // Let go before the callback runs, so a callback that throws does not leave the notification
      // in the set.
      shownNotifications.delete(notification);
      onClick();
    });
    // Shown last, when the listeners for closing, failure and clicks are in place.
    notification.show();
  },
};

export const electronPermissions: Permissions = {
  isAccessibilityTrusted: (shouldPrompt) => systemPreferences.isTrustedAccessibilityClient(shouldPrompt),
  mediaAccessStatus: (kind) => systemPreferences.getMediaAccessStatus(kind),
  askForMicrophone: () => systemPreferences.askForMediaAccess('microphone'),
};
