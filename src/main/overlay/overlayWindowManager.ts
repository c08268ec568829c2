/*
 * Owns the current set of overlays and decides which of them may have the mouse, the keyboard and
 * the settings box. A showing replaces the whole set, and hiding retires it first, so that windows
 * still fading are no longer sent events or obeyed. Page requests are matched to an overlay by
 * their sender, and an unknown sender is ignored. Between prepareForSyntheticInput and
 * endSyntheticInput requests for the mouse are refused and noted, and at the end those pages are
 * made to ask again.
 */
import { EventEmitter } from 'node:events';
import { serveOperations } from '@bridge/mainSide';
import type { OverlayWindowAction } from '@common/actions/overlayAction';
import type { ControlCenterRoute } from '@common/controlCenter/route';
import { displayKeyFor } from '@common/geometry/displayKey';
import type { GlobalRect } from '@common/geometry/spaces';
import { dispatch } from '@common/handlers';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import type { WindowPage } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { CursorSampler } from './cursorSampler';
import { KeyboardLoan } from './keyboardLoan';
import { OverlayWindow } from './overlayWindow';
import { SettingsBoxHolder } from './settingsBoxHolder';

const defaultFadeMs = 400;

/** One overlay for each display: shows and hides them, carries events to their pages and gives them the mouse. */
export class OverlayWindowManager extends EventEmitter<{ settingsBoxClosed: [] }> {
  /** While false, the next showing is the orb's first appearance. */
  hasShownOverlayBefore = false;
  private overlayWindows: OverlayWindow[] = [];
  private isSyntheticInputActive = false;
  private readonly refusedTheMouse = new Set<OverlayWindow>();
  private readonly settingsBox = new SettingsBoxHolder();
  private readonly keyboardLoan = new KeyboardLoan();
  private readonly cursorSampler = new CursorSampler(() => this.liveOverlays);

  constructor() {
    super();
    serveOperations(desktop().messaging, { getOverlayInitInfo: (sender) => this.overlayOf(sender)?.initInfo });
  }

  get allWebContents(): WindowPage[] {
    return this.liveOverlays.map(({ window }) => window.webContents);
  }

  get isPointerOnPavu(): boolean {
    return this.liveOverlays.some((overlay) => overlay.isInteractive);
  }

  get hasSettingsBoxFocus(): boolean {
    return this.settingsBox.hasFocus;
  }

  get isSettingsBoxOpen(): boolean {
    return this.settingsBox.isOpen;
  }

  /** The user is typing into a field of an overlay, outside the settings box. */
  get isKeyboardLent(): boolean {
    return this.keyboardLoan.isLent;
  }

  hasOverlayOn(displayBounds: GlobalRect): boolean {
    return this.overlayWindows.some(({ displayKey }) => displayKey === displayKeyFor(displayBounds));
  }

  showOverlay(): void {
    this.hideOverlay();
    // Read before the flag is set on the next line, or no showing would count as the first.
    const isFirstAppearance = !this.hasShownOverlayBefore;
    this.hasShownOverlayBefore = true;
    this.overlayWindows = desktop()
      .displays.all()
      .map((display) => new OverlayWindow(display, isFirstAppearance));
    this.cursorSampler.startCursorSampling();
  }

  hideOverlay(): void {
    for (const { window } of this.retireOverlays()) window.destroy();
  }

  /** A showing during the fade makes fresh windows, while these finish fading. */
  fadeOutAndHideOverlay(durationMs = defaultFadeMs): void {
    for (const overlay of this.retireOverlays()) overlay.fadeOut(durationMs);
  }

  sendEvent(overlayEvent: OverlayEvent): void {
    for (const overlay of this.liveOverlays) overlay.send(overlayEvent);
  }

  openSettingsBox(onDisplay: GlobalRect | null, route?: ControlCenterRoute): void {
    const overlay = this.overlayWindowForDisplay(onDisplay);
    if (!overlay) return;
    // Forgetting leaves the window focusable and gives no focus back. Otherwise a field that lets
    // go later would take the keyboard from under the box.
    this.keyboardLoan.forget();
    this.settingsBox.open(overlay, route);
  }

  closeSettingsBox(options: { shouldRestoreFocus: boolean }): void {
    void this.settingsBox.close(options);
  }

  toggleSettingsBox(onDisplay: GlobalRect | null, route?: ControlCenterRoute): void {
    if (this.isSettingsBoxOpen) this.closeSettingsBox({ shouldRestoreFocus: true });
    else this.openSettingsBox(onDisplay, route);
  }

  /** Steps aside, so that Pavu's own clicks and keys reach the user's app and not the orb or the box. */
  async prepareForSyntheticInput(): Promise<void> {
    // Set before the wait below, so that a page asking meanwhile is refused.
    this.isSyntheticInputActive = true;
    // Either step may have to refocus the user's window. Callers await this, so that their keys
    // are not sent before that app has the keyboard again.
    await Promise.all([this.settingsBox.close({ shouldRestoreFocus: true }), this.keyboardLoan.takeBack()]);
    for (const overlay of this.liveOverlays) overlay.resetInteractivity();
  }

  endSyntheticInput(): void {
    // Cleared before the resets, because a page may answer one by asking again and would otherwise
    // be refused once more.
    this.isSyntheticInputActive = false;
    // A page asks only when its wish changes, and one that was refused believes that it has the mouse.
    for (const overlay of this.refusedTheMouse) overlay.resetInteractivity();
    this.refusedTheMouse.clear();
  }

  recoverAfterSleep(): void {
    for (const overlay of this.liveOverlays) overlay.refresh({ keepsMouse: this.settingsBox.isIn(overlay) });
    this.cursorSampler.resend();
    console.log('🌅 Overlay windows refreshed after sleep');
  }

  handleRendererAction(sender: WindowPage, action: OverlayWindowAction): void {
    const overlay = this.overlayOf(sender);
    if (!overlay) return;
    dispatch<OverlayWindowAction, void>(
      {
        overlayReady: () => {
          overlay.handlePageReady();
          // Follows handlePageReady, which resets the mouse and releases the held drawings. The
          // resend after it gives the new page a position even if the pointer is still.
          this.settingsBox.announceTo(overlay);
          this.cursorSampler.resend();
        },
        setMouseInteractive: ({ isInteractive }) => {
          // Only a wish for the mouse is refused; giving it back goes through during synthetic
          // input too.
          if (isInteractive && this.isSyntheticInputActive) this.refusedTheMouse.add(overlay);
          else overlay.setInteractive(isInteractive);
        },
        setKeyboardWanted: ({ isWanted }) => {
          if (!isWanted) void this.keyboardLoan.takeBack();
          else if (!this.isSettingsBoxOpen) this.keyboardLoan.lendTo(overlay);
        },
        settingsBoxClosed: () => {
          // A box opened again during its folding is open when the old report arrives, and
          // listeners should not hear of a closing then.
          if (!this.isSettingsBoxOpen) this.emit('settingsBoxClosed');
        },
      },
      action,
    );
  }

  private get liveOverlays(): OverlayWindow[] {
    return this.overlayWindows.filter(({ window }) => !window.isDestroyed());
  }

  private overlayOf(page: WindowPage): OverlayWindow | undefined {
    return this.liveOverlays.find(({ window }) => window.webContents === page);
  }

  private overlayWindowForDisplay(displayBounds: GlobalRect | null): OverlayWindow | undefined {
    const overlays = this.liveOverlays;
    const overlayOn = (bounds: GlobalRect) => overlays.find(({ displayKey }) => displayKey === displayKeyFor(bounds));
    // Tries the overlay with exactly these bounds, then the primary display's, then the first one.
    // The result is undefined only when no overlay is alive.
    return (displayBounds && overlayOn(displayBounds)) ?? overlayOn(desktop().displays.primary().bounds) ?? overlays[0];
  }

  private retireOverlays(): OverlayWindow[] {
    // Taken before the list is emptied, since the caller still has to destroy or fade these
    // windows.
    const overlays = this.liveOverlays;
    this.settingsBox.forget();
    // Up to its first await, takeBack runs at once: it reads the focus and makes the window
    // unfocusable before the caller can destroy it.
    void this.keyboardLoan.takeBack();
    this.overlayWindows = [];
    this.refusedTheMouse.clear();
    this.cursorSampler.stopCursorSampling();
    return overlays;
  }
}
