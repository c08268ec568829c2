/*
 * Connects windows, the tray, page permissions, screen sharing and messages to Electron. Whatever
 * a web page sends or asks is first traced through `pageOf` to a window that is still registered.
 * Messages from other contents are dropped, while the permission rule and the sharing decision
 * receive null for them and must judge that case themselves.
 */
import {
  type DisplayMediaRequestHandlerHandlerRequest,
  ipcMain,
  Menu,
  type Streams,
  session,
  Tray,
  webContents,
} from 'electron';
import type { Messaging, Windows } from '../api/windows';
import { toNativeImage } from './electronImages';
import { createElectronWindow, pageOf } from './electronWindow';

async function streamsFor(
  { frame, audioRequested }: DisplayMediaRequestHandlerHandlerRequest,
  decide: Parameters<Windows['setDisplayMediaHandler']>[0],
): Promise<Streams | null> {
  // The frame can be null, for instance when it has gone since it asked; the sender is then null
  // too.
  const sender = frame && pageOf(webContents.fromFrame(frame));
  const grant = await decide({ sender, isAudioRequested: audioRequested });
  if (!grant) return null;
  const video = { id: grant.screenSourceId, name: 'Screen' };
  // `loopback` is Electron's name for the sound that the system plays.
  return grant.withSystemAudio ? { video, audio: 'loopback' } : { video };
}

export const electronWindows: Windows = {
  create: createElectronWindow,

  createTray({ icon, tooltip, menu, onClick }) {
    const tray = new Tray(toNativeImage(icon));
    tray.setToolTip(tooltip);
    tray.setContextMenu(
      Menu.buildFromTemplate(
        menu.map((item) =>
          item === 'separator' ? { type: item } : { label: item.label, click: () => item.onClick() },
        ),
      ),
    );
    // `on` returns the tray itself. The caller has to hold on to it, since a collected tray loses
    // its icon.
    return tray.on('click', () => onClick());
  },

  setPagePermissionRule(isAllowed) {
    session.defaultSession.setPermissionRequestHandler((contents, permission, answer) =>
      answer(isAllowed(permission, pageOf(contents))),
    );
    // Electron asks here for an immediate answer, without a prompt, so the rule must be
    // synchronous. Using the same rule in both handlers keeps a status query in step with a real
    // request.
    session.defaultSession.setPermissionCheckHandler((contents, permission) =>
      isAllowed(permission, pageOf(contents ?? undefined)),
    );
  },

  setDisplayMediaHandler(decide) {
    session.defaultSession.setDisplayMediaRequestHandler(async (request, answer) =>
      answer(await streamsFor(request, decide)),
    );
  },
};

export const electronMessaging: Messaging = {
  on(channel, listener) {
    ipcMain.on(channel, ({ sender }, ...values) => {
      const page = pageOf(sender);
      if (page) listener(page, ...values);
    });
  },
  handle(channel, handler) {
    ipcMain.handle(channel, ({ sender }, ...values) => {
      const page = pageOf(sender);
      // The promise in an unknown sender resolves to undefined; the handler does not run.
      return page ? handler(page, ...values) : undefined;
    });
  },
};
