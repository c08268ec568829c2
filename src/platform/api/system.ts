import type { WindowPage } from './windows';

interface SaveDialogOptions {
  /** The dialog is attached to this page's window; without one it stands free. */
  parent?: WindowPage;
  title?: string;
  defaultPath: string;
  filters?: { name: string; extensions: string[] }[];
}

interface FolderDialogOptions {
  title: string;
  buttonLabel: string;
  defaultPath: string;
}

/** Each gives the chosen path, or null when the user cancelled. */
export interface Dialogs {
  chooseSavePath(options: SaveDialogOptions): Promise<string | null>;
  chooseFolder(options: FolderDialogOptions): Promise<string | null>;
}

export interface Links {
  openExternal(url: string): Promise<void>;
  /** Opens a file or folder with its default app, and rejects when that fails. */
  openPath(path: string): Promise<void>;
  showInFileManager(path: string): void;
  /** The name of the app registered for addresses like this one; empty when there is none. */
  appNameFor(url: string): string;
}

interface NotificationOptions {
  title: string;
  body: string;
  isSilent: boolean;
  onClick(): void;
}

export interface Notifications {
  /** Does nothing where the system shows no notifications. */
  show(options: NotificationOptions): void;
}

export type MediaAccessStatus = 'not-determined' | 'granted' | 'denied' | 'restricted' | 'unknown';

export interface Permissions {
  /** macOS only. Prompting also adds the app to the Accessibility list. */
  isAccessibilityTrusted(shouldPrompt: boolean): boolean;
  /** macOS and Windows only. */
  mediaAccessStatus(kind: 'microphone' | 'screen'): MediaAccessStatus;
  /** macOS only. */
  askForMicrophone(): Promise<boolean>;
}
