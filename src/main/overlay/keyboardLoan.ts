import type { DesktopWindow } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { rememberFrontmostWindow, restoreFrontmostWindow } from './frontmostWindow';
import type { OverlayWindow } from './overlayWindow';

/** An overlay cannot have focus, so it has to borrow the keyboard from the user's app. */
export async function takeKeyboard({ window }: OverlayWindow, isStillWanted: () => boolean): Promise<void> {
  if (!window.isFocused()) await rememberFrontmostWindow();
  if (!isStillWanted() || window.isDestroyed()) return;
  window.setFocusable(true);
  if (desktop().os === 'darwin') desktop().app.stealFocus();
  window.focus();
}

/** The keyboard, lent for as long as the user types into a field outside the settings box. */
export class KeyboardLoan {
  private borrower: OverlayWindow | null = null;

  get isLent(): boolean {
    return this.window?.isFocused() === true;
  }

  lendTo(overlay: OverlayWindow): void {
    this.borrower = overlay;
    void takeKeyboard(overlay, () => this.borrower === overlay);
  }

  /** When the user has moved on to another window meanwhile, focus stays there. */
  async takeBack(): Promise<void> {
    const { window, isLent: hadFocus } = this;
    this.forget();
    window?.setFocusable(false);
    if (hadFocus) await restoreFrontmostWindow();
  }

  /** For when the settings box takes the keyboard over, and with it the duty to give it back. */
  forget(): void {
    this.borrower = null;
  }

  private get window(): DesktopWindow | null {
    const window = this.borrower?.window;
    return window && !window.isDestroyed() ? window : null;
  }
}
