/*
 * Builds the whole `Desktop` around one shared `Stage`: windows, messages, displays, input and the
 * simulated system all receive that same object. Settings are read first because the stage needs
 * them, and the parts that depend on the stage follow.
 */
import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import type { UpdateEvents, Updates } from '../api/app';
import type { Desktop } from '../desktop';
import { bitmapImages } from '../node/bitmapImage';
import { nodeProcesses } from '../node/processes';
import { BrowserApp } from './browserApp';
import { browserDisplays, browserInspector } from './browserScreen';
import { browserSynthesis } from './browserSynthesis';
import { keyFileSecrets } from './keyFileSecrets';
import { serveRemoteControl } from './remoteControl';
import { readBrowserSettings } from './settings';
import { SimulatedSystem } from './simulatedSystem';
import { Stage } from './stage';
import { BrowserWindows } from './windows/browserWindows';
import { FrameMessages } from './windows/frameMessages';

/** This form is never installed, so there is nothing to update. */
function noUpdates(): Updates {
  const events = new EventEmitter<UpdateEvents>();
  // The answer is emitted before `check` returns, so listeners must be attached beforehand.
  return { events, check: () => events.emit('notAvailable'), quitAndInstall() {} };
}

/** The form that runs where Electron cannot be had: the main process under Node, the pages in Chromium. */
export function createBrowserDesktop(version: string): Desktop {
  const settings = readBrowserSettings();
  // `messages` is declared further down and needs the stage itself, so the callback looks it up
  // only when a frame sends something. A message arriving before that declaration has run would
  // throw a ReferenceError.
  const stage: Stage = new Stage(settings, (frame, message) => messages.receive(frame, message));
  const app = new BrowserApp(version, stage);
  const windows = new BrowserWindows(stage);
  const messages = new FrameMessages(stage, windows);
  const system = new SimulatedSystem(stage);
  serveRemoteControl({ app, stage, windows, system });

  return {
    os: settings.os,
    app,
    windows,
    messaging: messages.messaging,
    displays: browserDisplays(stage),
    images: bitmapImages,
    inspector: browserInspector(stage),
    inputHook: messages.inputHook,
    synthesis: browserSynthesis(stage, windows.keyboardFocus),
    clipboard: {
      // `keyboardDisplay` is read at every call, here and in `write`, so a change of display is
      // followed.
      read: () => stage.keyboardDisplay.ask('readClipboard'),
      write: (content) => stage.keyboardDisplay.ask('writeClipboard', content),
    },
    dialogs: system.dialogs,
    links: system.links,
    notifications: system.notifications,
    power: system.power,
    permissions: system.permissions,
    secrets: keyFileSecrets(() => join(app.folder('userData'), 'secrets.key')),
    processes: nodeProcesses,
    updates: noUpdates(),
  };
}
