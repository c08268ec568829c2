import { pushToPage } from '@bridge/mainSide';
import { displayKeyFor } from '@common/geometry/displayKey';
import {
  type DrawingEvent,
  isDrawingEvent,
  type OverlayEvent,
  type OverlayInitInfo,
} from '@common/overlay/overlayEvent';
import { loadRendererPage } from '@main/shell/windows/rendererPage';
import { followStealthMode } from '@main/shell/windows/stealth';
import type { Display } from '@platform/api/displays';
import type { DesktopWindow, WindowOptions } from '@platform/api/windows';
import { desktop } from '@platform/desktop';

const overlayOptions: Partial<WindowOptions> = {
  frame: false,
  transparent: true,
  hasShadow: false,
  resizable: false,
  movable: false,
  focusable: false,
  acceptFirstMouse: true,
  skipTaskbar: true,
  enableLargerThanScreen: true,
  backgroundThrottling: false,
};

/** Lets the page finish its fade before the window goes. */
const fadeGraceMs = 50;

/** The transparent window that covers one display. */
export class OverlayWindow {
  readonly window: DesktopWindow;
  readonly initInfo: OverlayInitInfo;
  readonly displayKey: string;
  /** The page asked for the mouse and got it. */
  isInteractive = false;
  /** Null once the page listens. With the orb off, a spark's card is drawn on an overlay that is still loading. */
  private waitingDrawings: DrawingEvent[] | null = [];

  constructor({ bounds, workArea }: Display, isFirstAppearance: boolean) {
    this.initInfo = { displayBounds: { ...bounds }, workArea: { ...workArea }, isFirstAppearance };
    this.displayKey = displayKeyFor(bounds);
    this.window = desktop().windows.create({
      ...overlayOptions,
      ...bounds,
      ...(desktop().os === 'darwin' && { type: 'panel' }),
    });
    this.setInteractive(false);
    this.coverDisplay();
    followStealthMode(this.window);
    this.window.events.once('readyToShow', () => this.window.showInactive());
    this.window.events.on('crashed', () => this.handleCrash());
    loadRendererPage(this.window, 'overlay');
  }

  send(overlayEvent: OverlayEvent): void {
    if (this.waitingDrawings && isDrawingEvent(overlayEvent)) this.waitingDrawings.push(overlayEvent);
    else pushToPage(this.window.webContents, 'onOverlayEvent', overlayEvent);
  }

  /** A page that has just loaded holds no mouse, and has not seen what was drawn meanwhile. */
  handlePageReady(): void {
    this.setInteractive(false);
    const drawings = this.waitingDrawings ?? [];
    this.waitingDrawings = null;
    for (const event of drawings) this.send(event);
  }

  setInteractive(isInteractive: boolean): void {
    this.isInteractive = isInteractive;
    this.window.setClickThrough(!isInteractive);
  }

  /** Takes the mouse away and says so: a page that still wants it asks again. */
  resetInteractivity(): void {
    this.setInteractive(false);
    this.send({ type: 'pointerInteractivityReset' });
  }

  /**
   * Across sleep and the lock screen, on Windows above all, a window like this can lose its click-through setting or
   * be treated as covered. Setting everything again restores it.
   */
  refresh({ keepsMouse }: { keepsMouse: boolean }): void {
    this.coverDisplay();
    if (!keepsMouse) {
      this.window.setClickThrough(false);
      this.resetInteractivity();
    }
    if (desktop().os === 'win32' && this.window.isVisible()) {
      this.window.hide();
      this.window.showInactive();
    }
  }

  fadeOut(durationMs: number): void {
    // Its page is no longer heard, so it could not give the mouse back itself.
    this.setInteractive(false);
    pushToPage(this.window.webContents, 'onOverlayFadeOut', durationMs);
    setTimeout(() => this.window.destroy(), durationMs + fadeGraceMs);
  }

  private handleCrash(): void {
    // A dead page cannot give the mouse back, and would swallow every click on its display.
    this.setInteractive(false);
    // The page is loaded again, perhaps days after its welcome.
    this.initInfo.isFirstAppearance = false;
  }

  /** The bounds come last: only above the menu bar's level may a window lie over the menu bar. */
  private coverDisplay(): void {
    this.window.setAlwaysOnTop('screen-saver');
    this.window.showOnAllWorkspaces();
    this.window.setBounds(this.initInfo.displayBounds);
  }
}
