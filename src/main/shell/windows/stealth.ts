import type { DesktopWindow } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { getSetting } from '../settingsStore';
import { sleep } from '../timing';

/** Windows leaves a window out only from its next composition of the desktop on; two frames are sure to hold one. */
const compositionMs = 35;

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
    if (desktop().os === 'win32' && !getSetting('isStealthModeEnabled')) await sleep(compositionMs);
    return await capture();
  } finally {
    hiddenCaptureDepth--;
    if (hiddenCaptureDepth === 0) applyContentProtection(getSetting('isStealthModeEnabled'));
  }
}
