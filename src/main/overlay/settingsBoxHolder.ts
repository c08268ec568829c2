import type { ControlCenterRoute } from '@common/controlCenter/route';
import { restoreFrontmostWindow } from './frontmostWindow';
import { takeKeyboard } from './keyboardLoan';
import type { OverlayWindow } from './overlayWindow';

/** Which overlay holds the settings box, and with it the keyboard that it has borrowed from the user's app. */
export class SettingsBoxHolder {
  private settingsBoxWindow: OverlayWindow | null = null;
  private settingsBoxRoute: ControlCenterRoute | undefined;

  get hasFocus(): boolean {
    return this.isOpen && this.settingsBoxWindow?.window.isFocused() === true;
  }

  get isOpen(): boolean {
    return this.settingsBoxWindow?.window.isDestroyed() === false;
  }

  isIn(overlay: OverlayWindow): boolean {
    return this.settingsBoxWindow === overlay;
  }

  open(overlay: OverlayWindow, route?: ControlCenterRoute): void {
    if (!this.isIn(overlay)) {
      void this.close({ shouldRestoreFocus: false });
      console.log('🫧 Settings box opening');
      this.settingsBoxWindow = overlay;
      this.settingsBoxRoute = route;
      this.announceTo(overlay);
    } else if (route) {
      // The page may still be loading, and will then open on the route that was asked for last.
      this.settingsBoxRoute = route;
      overlay.send({ type: 'navigateControlCenter', route });
    }
    void takeKeyboard(overlay, () => this.isIn(overlay));
  }

  /** Tells the page to open the box if it is the one that holds it. */
  announceTo(overlay: OverlayWindow): void {
    if (!this.isIn(overlay)) return;
    overlay.send({ type: 'openSettingsBox', displayKey: overlay.displayKey, route: this.settingsBoxRoute });
  }

  /** Resolves once focus is back. When the user has moved it elsewhere meanwhile, it stays there. */
  async close({ shouldRestoreFocus }: { shouldRestoreFocus: boolean }): Promise<void> {
    const overlay = this.settingsBoxWindow;
    if (!overlay) return;
    console.log('🫧 Settings box closing');
    const hadFocus = this.release();
    overlay.send({ type: 'closeSettingsBox' });
    overlay.window.setFocusable(false);
    if (hadFocus && shouldRestoreFocus) await restoreFrontmostWindow();
  }

  /** For when the overlays are about to go, box and all. */
  forget(): void {
    if (this.release()) void restoreFrontmostWindow();
  }

  /** Returns whether the box had focus. */
  private release(): boolean {
    const hadFocus = this.hasFocus;
    this.settingsBoxWindow = null;
    return hadFocus;
  }
}
