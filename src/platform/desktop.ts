import type { App, Power, Secrets, Updates } from './api/app';
import type { Displays, Images, ScreenInspector } from './api/displays';
import type { Clipboard, InputHook, InputSynthesis } from './api/input';
import type { Processes } from './api/processes';
import type { Dialogs, Links, Notifications, Permissions } from './api/system';
import type { Messaging, Windows } from './api/windows';

export type OperatingSystem = 'darwin' | 'win32' | 'linux';

/** All that Pavu asks of the machine. Positions and bounds are global points unless a member says otherwise. */
export interface Desktop {
  readonly os: OperatingSystem;
  readonly app: App;
  readonly windows: Windows;
  readonly messaging: Messaging;
  readonly displays: Displays;
  readonly images: Images;
  /** Null on a real machine, where scripts of the operating system answer these questions. */
  readonly inspector: ScreenInspector | null;
  readonly inputHook: InputHook;
  readonly synthesis: InputSynthesis;
  readonly clipboard: Clipboard;
  readonly dialogs: Dialogs;
  readonly links: Links;
  readonly notifications: Notifications;
  readonly power: Power;
  readonly permissions: Permissions;
  readonly secrets: Secrets;
  readonly processes: Processes;
  readonly updates: Updates;
}

let installed: Desktop | null = null;

export function installDesktop(form: Desktop): void {
  installed = form;
}

/** Modules load before the entry point installs a form, so call this when it is needed, never at the top level. */
export function desktop(): Desktop {
  if (!installed) throw new Error('No desktop is installed yet.');
  return installed;
}
