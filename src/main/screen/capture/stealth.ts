import { getSetting } from '@main/shell/settingsStore';
import type { DesktopWindow } from '@platform/api/windows';

const windowsFollowingStealth = new Set<DesktopWindow>();
let hiddenCaptureDepth = 0;

/** Keeps a window out of screenshots, recordings and screen shares whenever stealth mode is on. */
export function followStealthMode(window: DesktopWindow): void {
  windowsFollowingStealth.add(window);
  window.events.once('closed', () => windowsFollowingStealth.delete(window));
  window.setContentProtection(hiddenCaptureDepth > 0 || getSetting('isStealthModeEnabled'));
}

/** Turning stealth mode off in the middle of one of Pavu's own captures takes effect when that capture ends. */
export function applyContentProtection(isProtected: boolean): void {
  for (const window of windowsFollowingStealth) {
    if (window.isDestroyed()) windowsFollowingStealth.delete(window);
    else window.setContentProtection(isProtected || hiddenCaptureDepth > 0);
  }
}

/** Pavu never sees its own windows, whatever stealth mode says. */
export async function withPavuHiddenFromCapture<Result>(capture: () => Promise<Result>): Promise<Result> {
  hiddenCaptureDepth++;
  try {
    if (hiddenCaptureDepth === 1) applyContentProtection(true);
    return await capture();
  } finally {
    hiddenCaptureDepth--;
    if (hiddenCaptureDepth === 0) applyContentProtection(getSetting('isStealthModeEnabled'));
  }
}
