import type { EventEmitter } from 'node:events';
import type { GlobalRect } from '@common/geometry/spaces';
import type { PageName } from '@common/pages/pageName';
import type { DesktopImage } from './displays';

/** A window is made hidden, with the bridge script, and centred unless `x` and `y` are given. */
export interface WindowOptions {
  x?: number;
  y?: number;
  width: number;
  height: number;
  title?: string;
  backgroundColor?: string;
  frame?: boolean;
  transparent?: boolean;
  hasShadow?: boolean;
  resizable?: boolean;
  movable?: boolean;
  minimizable?: boolean;
  maximizable?: boolean;
  fullscreenable?: boolean;
  focusable?: boolean;
  acceptFirstMouse?: boolean;
  /** macOS only. A click on any other kind of window makes Pavu the active app, even when it is not focusable. */
  type?: 'panel';
  skipTaskbar?: boolean;
  enableLargerThanScreen?: boolean;
  titleBarStyle?: 'hidden' | 'hiddenInset';
  trafficLightPosition?: { x: number; y: number };
  titleBarOverlay?: { color: string; symbolColor: string; height: number };
  backgroundThrottling?: boolean;
}

export interface PageSource {
  page: PageName;
  query?: Record<string, string>;
  /** The base address of a development server to load from, in place of the built files. */
  serverURL?: string;
}

export type WindowLevel = 'floating' | 'screen-saver';

export interface WindowEvents {
  readyToShow: [];
  loaded: [];
  loadFailed: [reason: string];
  /** The page's process has died. The window stays, empty, until a page is loaded again. */
  crashed: [reason: string];
  consoleMessage: [message: string];
  closed: [];
}

/** The page in a window. It is the same object for as long as the window lives, so senders compare by identity. */
export interface WindowPage {
  readonly id: number;
  isDestroyed(): boolean;
  /** Does nothing once the page is gone. */
  send(channel: string, ...values: unknown[]): void;
  startFileDrag(path: string, icon: DesktopImage): void;
}

/** Every command does nothing once the window is destroyed. */
export interface DesktopWindow {
  readonly id: number;
  readonly webContents: WindowPage;
  readonly events: EventEmitter<WindowEvents>;
  load(source: PageSource): void;
  show(): void;
  showInactive(): void;
  hide(): void;
  focus(): void;
  close(): void;
  destroy(): void;
  isDestroyed(): boolean;
  isVisible(): boolean;
  isFocused(): boolean;
  getBounds(): GlobalRect;
  setBounds(bounds: GlobalRect): void;
  setFocusable(isFocusable: boolean): void;
  /** Clicks go to whatever lies beneath, while the page still sees the pointer move. */
  setClickThrough(isClickThrough: boolean): void;
  setAlwaysOnTop(level: WindowLevel, relativeLevel?: number): void;
  /** Over full-screen apps too. */
  showOnAllWorkspaces(): void;
  /** Keeps the window out of screenshots, recordings and screen shares. */
  setContentProtection(isProtected: boolean): void;
}

type TrayMenuItem = { label: string; onClick(): void } | 'separator';

export interface TrayOptions {
  icon: DesktopImage;
  tooltip: string;
  menu: TrayMenuItem[];
  onClick(): void;
}

export interface DisplayMediaRequest {
  /** The page that asks; null for a frame that is not the page of one of Pavu's windows. */
  sender: WindowPage | null;
  isAudioRequested: boolean;
}

export interface DisplayMediaGrant {
  /** One of `Displays.screenSourceIds`. */
  screenSourceId: string;
  withSystemAudio: boolean;
}

export interface Windows {
  create(options: WindowOptions): DesktopWindow;
  createTray(options: TrayOptions): { destroy(): void };
  /** Decides every page's permission requests and checks, by the permission's name ("media") and who asks. */
  setPagePermissionRule(isAllowed: (permission: string, sender: WindowPage | null) => boolean): void;
  /** Answers the pages that ask to capture the display; null refuses. */
  setDisplayMediaHandler(decide: (request: DisplayMediaRequest) => Promise<DisplayMediaGrant | null>): void;
}

/** Messages from the pages. The values are whatever the page sent, unchecked. */
export interface Messaging {
  on(channel: string, listener: (sender: WindowPage, ...values: unknown[]) => void): void;
  /** One handler for each channel; what it returns or throws settles the page's promise. */
  handle(channel: string, handler: (sender: WindowPage, ...values: unknown[]) => unknown): void;
}
