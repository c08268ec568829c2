/*
 * Opens a window on demand and reuses it: `show` creates one if there is none, and otherwise
 * brings the existing one forward. Closing clears the reference, so the next `show` starts anew.
 * The instances share one set of open windows per desktop, which decides whether the macOS dock
 * icon is visible.
 */
import type { PageName } from '@common/pages/pageName';
import type { DesktopWindow, WindowOptions } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { oncePerDesktop } from '../oncePerDesktop';
import { loadRendererPage } from './rendererPage';
import { followStealthMode } from './stealth';

const backgroundColor = '#07080F';

const openWindows = oncePerDesktop(() => new Set<DesktopWindow>());

/** An ordinary window, of which at most one is open. On macOS Pavu is in the dock for as long as any of them is. */
export abstract class AppWindow {
  /**
   * Runs after the reference and the set are cleared, so a handler that calls `show` gets a new
   * window.
   */
  onClosed = () => {};
  protected window: DesktopWindow | null = null;

  protected constructor(
    private readonly page: PageName,
    private readonly options: WindowOptions,
  ) {}

  show(): void {
    if (this.window) bringForward(this.window);
    else this.open();
  }

  private open(): void {
    // Later spreads win, so a subclass's options can replace the background and the title bar.
    const options = { backgroundColor, fullscreenable: false, ...framelessTitleBar(), ...this.options };
    const window = desktop().windows.create(options);
    this.window = window;
    followStealthMode(window);
    openWindows().add(window);
    syncDockIcon();
    window.events.once('readyToShow', () => bringForward(window));
    window.events.once('closed', () => {
      this.window = null;
      openWindows().delete(window);
      syncDockIcon();
      this.onClosed();
    });
    // Comes last, so that the listeners are in place before the page starts to load.
    loadRendererPage(window, this.page);
  }
}

function bringForward(window: DesktopWindow): void {
  window.show();
  window.focus();
}

function syncDockIcon(): void {
  // Hidden windows count too. With two open, closing one leaves a size of 1 and the icon stays.
  if (desktop().os === 'darwin') desktop().app.setDockIconVisible(openWindows().size > 0);
}

function framelessTitleBar(): Partial<WindowOptions> {
  return desktop().os === 'darwin'
    ? { titleBarStyle: 'hiddenInset', trafficLightPosition: { x: 18, y: 18 } }
    : { titleBarStyle: 'hidden', titleBarOverlay: { color: backgroundColor, symbolColor: '#9aa0b4', height: 36 } };
}
