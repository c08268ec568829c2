import { EventEmitter } from 'node:events';
import { errorMessage } from '@common/errors';
import { BrowserWindow, type WebContents } from 'electron';
import type { DesktopWindow, WindowEvents, WindowOptions, WindowPage } from '../api/windows';
import { builtFile, pageURL } from '../node/builtFiles';
import { toNativeImage } from './electronImages';
import { whole, wholeRect, wholeSize } from './wholeNumbers';

const openWindows = new Map<number, { native: BrowserWindow; page: WindowPage }>();

export const pageOf = (contents: WebContents | undefined) => (contents && openWindows.get(contents.id)?.page) ?? null;

export const nativeWindowOf = (page: WindowPage | undefined) => page && openWindows.get(page.id)?.native;

function wrapPage(contents: WebContents): WindowPage {
  return {
    id: contents.id,
    isDestroyed: () => contents.isDestroyed(),
    send(channel, ...values) {
      // Electron logs an error for each message to a crashed page, and some go out sixty times a second.
      if (!contents.isDestroyed() && !contents.isCrashed()) contents.send(channel, ...values);
    },
    startFileDrag: (file, icon) => contents.startDrag({ file, icon: toNativeImage(icon) }),
  };
}

function openNativeWindow({ backgroundThrottling = true, x, y, ...options }: WindowOptions): BrowserWindow {
  const native = new BrowserWindow({
    ...options,
    ...wholeSize(options),
    ...(x !== undefined && y !== undefined && { x: whole(x), y: whole(y) }),
    // A transparent page draws its own corners, and an overlay reaches into those of its display.
    roundedCorners: !options.transparent,
    show: false,
    webPreferences: {
      preload: builtFile('bridge/preload.cjs'),
      contextIsolation: true,
      nodeIntegration: false,
      sandbox: false,
      backgroundThrottling,
    },
  });
  const contents = native.webContents;
  contents.setWindowOpenHandler(() => ({ action: 'deny' }));
  contents.on('will-navigate', (event) => {
    // A page may reload itself, which is how the development server refreshes it.
    if (event.url !== contents.getURL()) event.preventDefault();
  });
  if (options.transparent) ignoreWindowShortcuts(contents);
  return native;
}

/** An overlay that has the keyboard must not be closed, hidden, reloaded, minimized or zoomed like a window. */
function ignoreWindowShortcuts(contents: WebContents): void {
  contents.on('before-input-event', (event, { alt, meta, key }) => {
    if (alt && key === 'F4') event.preventDefault();
    // The menu of macOS has to stay, for copy and paste.
    contents.setIgnoreMenuShortcuts(meta && /^[whrmf0=+-]$/i.test(key));
  });
}

export function createElectronWindow(options: WindowOptions): DesktopWindow {
  const native = openNativeWindow(options);
  const page = wrapPage(native.webContents);
  const events = new EventEmitter<WindowEvents>();
  let lastBounds = native.getBounds();
  openWindows.set(page.id, { native, page });

  native.once('ready-to-show', () => events.emit('readyToShow'));
  native.webContents.on('did-finish-load', () => events.emit('loaded'));
  native.webContents.on('console-message', ({ message }) => events.emit('consoleMessage', message));
  native.webContents.on('render-process-gone', (_event, { reason }) => {
    if (reason !== 'clean-exit') events.emit('crashed', reason);
  });
  native.once('closed', () => {
    openWindows.delete(page.id);
    events.emit('closed');
  });

  const alive = () => (native.isDestroyed() ? undefined : native);
  return {
    id: native.id,
    webContents: page,
    events,
    load: (source) =>
      void alive()
        ?.loadURL(pageURL(source))
        .catch((error) => alive() && events.emit('loadFailed', errorMessage(error))),
    show: () => alive()?.show(),
    showInactive: () => alive()?.showInactive(),
    hide: () => alive()?.hide(),
    focus: () => alive()?.focus(),
    close: () => alive()?.close(),
    destroy: () => alive()?.destroy(),
    isDestroyed: () => native.isDestroyed(),
    isVisible: () => alive()?.isVisible() ?? false,
    isFocused: () => alive()?.isFocused() ?? false,
    getBounds() {
      lastBounds = alive()?.getBounds() ?? lastBounds;
      return lastBounds;
    },
    setBounds: (bounds) => alive()?.setBounds(wholeRect(bounds)),
    setFocusable(isFocusable) {
      alive()?.setFocusable(isFocusable);
      // Windows gives a window that becomes focusable a button in the taskbar.
      if (options.skipTaskbar) alive()?.setSkipTaskbar(true);
    },
    setClickThrough: (isClickThrough) => alive()?.setIgnoreMouseEvents(isClickThrough, { forward: true }),
    setAlwaysOnTop: (level, relativeLevel = 0) => alive()?.setAlwaysOnTop(true, level, relativeLevel),
    // Changing the process type would blink every window, and take the dock icon from an ordinary one that is open.
    showOnAllWorkspaces: () =>
      alive()?.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType: true }),
    setContentProtection: (isProtected) => alive()?.setContentProtection(isProtected),
  };
}
