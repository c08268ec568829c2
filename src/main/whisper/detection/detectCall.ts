import { cutTo } from '@common/text';
import { getFrontmostAppName } from '@main/screen/probes/frontApp';
import { readBrowserTab, readWindowTitle } from '@main/screen/probes/frontPage';
import { isTracing } from '@main/shell/environment';
import { browserPattern, callAppPattern, callTitlePattern, callUrlPattern } from './callPatterns';

const tracedAddressLength = 80;
const tracedTitleLength = 60;

export interface DetectedCall {
  appName: string;
  /** Of the tab or the window, when that is how the call was found. */
  title: string | null;
  url: string | null;
}

/** The call that the user is looking at, if any. */
export async function detectCall(): Promise<DetectedCall | null> {
  const appName = (await getFrontmostAppName())?.trim() ?? '';
  if (callAppPattern.test(appName)) return { appName, title: null, url: null };
  if (!browserPattern.test(appName)) return null;

  const tab = await readBrowserTab(appName);
  if (!tab) return detectByWindowTitle(appName);
  if (callUrlPattern.test(tab.url)) return { appName, ...tab };
  trace(`${appName} on ${cutTo(tab.url, tracedAddressLength)}: not a call`);
  return null;
}

/** For a browser that Pavu has not been allowed to ask. */
async function detectByWindowTitle(appName: string): Promise<DetectedCall | null> {
  const title = await readWindowTitle();
  trace(`${appName}, no tab read, title ${title ? `"${cutTo(title, tracedTitleLength)}"` : 'unknown'}`);
  return title && callTitlePattern.test(title) ? { appName, title, url: null } : null;
}

function trace(text: string): void {
  if (isTracing()) console.log(`📞 Call check: ${text}`);
}
