/*
 * Finds out which page or window the user has in front. Browser tabs are read by AppleScript on
 * macOS and by a separate reader on Windows, while window titles come through the desktop's
 * probes. Failures and blank answers end in null, so callers need not tell them apart.
 */
import type { BrowserTab } from '@common/screen/browserTab';
import { hasAccessibilityPermission } from '@main/shell/permissions/screenPermissions';
import { ProcessError } from '@platform/api/processes';
import { desktop } from '@platform/desktop';
import { type BrowserFamily, knownBrowsers } from '../apps/browsers';
import { addressedTo, runAppleScript } from '../macos/osascript';
import frontChromiumTab from '../macos/scripts/tabs/frontChromiumTab.applescript?raw';
import frontSafariTab from '../macos/scripts/tabs/frontSafariTab.applescript?raw';
import { browserTabWindows } from '../windows/browserTab';
import { probe } from './screenProbes';

const browserTabTimeoutMs = 1500;

const browserTabScripts: Record<BrowserFamily, string> = { safari: frontSafariTab, chromium: frontChromiumTab };

/**
 * Names must match exactly; a name that is not listed here is not asked for a tab on Windows.
 */
const windowsBrowserNames = new Set([
  'Google Chrome',
  'Microsoft Edge',
  'Brave Browser',
  'Firefox',
  'Arc',
  'Vivaldi',
  'Opera',
  'Chromium',
]);

/** The web page in the front window of `appName`, when that is a browser that tells. Never fails. */
export async function readBrowserTab(appName: string): Promise<BrowserTab | null> {
  const { os } = desktop();
  if (os === 'darwin') return browserTabMac(appName);
  return os === 'win32' && windowsBrowserNames.has(appName) ? browserTabWindows(browserTabTimeoutMs) : null;
}

/** Never fails. Windows does not tell. */
export async function readWindowTitle(): Promise<string | null> {
  if (!hasAccessibilityPermission()) return null;
  const title = await probe((probes) => probes.frontWindowTitle());
  // A title of nothing but spaces counts as none.
  return title?.trim() || null;
}

async function browserTabMac(appName: string): Promise<BrowserTab | null> {
  const family = knownBrowsers.get(appName);
  if (!family) return null;
  try {
    const output = await runAppleScript(addressedTo(appName, browserTabScripts[family]), [], browserTabTimeoutMs);
    const [url = '', ...titleLines] = output.split(/\r?\n/);
    // Empty output and pages with another scheme, such as a browser's own settings, count as no
    // tab.
    return /^https?:\/\//.test(url) ? { url, title: titleLines.join(' ').trim() || null } : null;
  } catch (error) {
    // The reason serves the log only; the caller gets null in both cases.
    const reason = error instanceof ProcessError && error.wasStopped ? 'timed out' : 'not allowed or no window';
    console.log(`🌐 No browser tab from ${appName} (${reason})`);
    return null;
  }
}
