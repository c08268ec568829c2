import type { EventEmitter } from 'node:events';

/** `resources` holds the app's own files, such as icon.png, whether it is installed or not. */
export type FolderName = 'appData' | 'userData' | 'home' | 'temp' | 'downloads' | 'desktop' | 'resources';

export interface AppEvents {
  secondInstance: [];
  /** Comes for every request to quit, whoever made it. */
  beforeQuit: [{ preventDefault(): void }];
}

/** The app keeps running when its last window has closed, and its pages may play sound without a user gesture. */
export interface App {
  readonly version: string;
  readonly isPackaged: boolean;
  readonly architecture: string;
  readonly osVersion: string;
  readonly executablePath: string;
  readonly events: EventEmitter<AppEvents>;
  setName(name: string): void;
  folder(name: FolderName): string;
  setUserDataFolder(path: string): void;
  /** Switches off a feature of Chromium, by its name. Only before the app is ready. */
  disableFeature(name: string): void;
  /** One lock for each user-data folder. When another copy holds it, that copy gets `secondInstance`. */
  requestSingleInstanceLock(): Promise<boolean>;
  /** Windows, displays, secrets and power may be used only after this. */
  whenReady(): Promise<void>;
  quit(): void;
  /** Ends the process at once, without `beforeQuit`. */
  exit(code: number): void;
  /** Starts the app again once this run has ended. */
  relaunch(): void;
  /** Brings the app to the front even while another one is active. */
  stealFocus(): void;
  setDockIconVisible(isVisible: boolean): void;
  removeApplicationMenu(): void;
}

export interface PowerEvents {
  suspend: [];
  resume: [];
  'lock-screen': [];
  'unlock-screen': [];
}

export type IdleState = 'active' | 'idle' | 'locked' | 'unknown';

export interface Power {
  readonly events: EventEmitter<PowerEvents>;
  idleState(thresholdSeconds: number): IdleState;
}

/** String encryption backed by the system's key store. */
export interface Secrets {
  isAvailable(): Promise<boolean>;
  encrypt(text: string): Promise<Buffer>;
  decrypt(encrypted: Buffer): Promise<string>;
}

export interface UpdateEvents {
  available: [version: string];
  progress: [percent: number];
  downloaded: [version: string];
  notAvailable: [];
  failure: [message: string];
}

/** Downloads an update as soon as it finds one, and installs it when the app quits. */
export interface Updates {
  readonly events: EventEmitter<UpdateEvents>;
  /** The outcome, a failure included, arrives as an event. */
  check(): void;
  quitAndInstall(): void;
}
