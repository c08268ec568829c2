import { desktop } from '@platform/desktop';

export type BrowserFamily = 'safari' | 'chromium';

/** The browsers whose tabs AppleScript can reach. Those of one family share their vocabulary. */
export const knownBrowsers: ReadonlyMap<string, BrowserFamily> = new Map([
  ['Safari', 'safari'],
  ['Safari Technology Preview', 'safari'],
  ['Google Chrome', 'chromium'],
  ['Chromium', 'chromium'],
  ['Arc', 'chromium'],
  ['Brave Browser', 'chromium'],
  ['Microsoft Edge', 'chromium'],
  ['Vivaldi', 'chromium'],
  ['Opera', 'chromium'],
]);

export function isKnownBrowser(appName: string | null): appName is string {
  return appName !== null && knownBrowsers.has(appName);
}

export function defaultBrowserName(): string | null {
  try {
    // macOS may give the name of the bundle, and the scripts know the app without that ending.
    return (
      desktop()
        .links.appNameFor('https://')
        .replace(/\.app$/, '') || null
    );
  } catch {
    // Without the name a page still opens, only always in a new tab.
    return null;
  }
}

/** What a page is recognized by, wherever on its site the user has gone since. */
export function hostKeyOf(address: URL): string {
  return address.hostname.toLowerCase().replace(/^www\./, '');
}
