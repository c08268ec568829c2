import { errorMessage } from '@common/errors';
import { desktop } from '@platform/desktop';
import { addressedTo, runAppleScript } from '../macos/osascript';
import closeTabScript from '../macos/scripts/tabs/closeTab.applescript?raw';
import findTab from '../macos/scripts/tabs/findTab.applescript?raw';
import listTabsScript from '../macos/scripts/tabs/listTabs.applescript?raw';
import replaceChromiumTabScript from '../macos/scripts/tabs/replaceChromiumTab.applescript?raw';
import replaceSafariTabScript from '../macos/scripts/tabs/replaceSafariTab.applescript?raw';
import { isKnownBrowser, knownBrowsers } from './browsers';

/** The address of every tab, or null when the browser does not tell. */
export async function listTabs(browser: string | null, timeoutMs?: number): Promise<string[] | null> {
  if (desktop().os !== 'darwin' || !isKnownBrowser(browser)) return null;
  try {
    return (await runAppleScript(addressedTo(browser, listTabsScript), [], timeoutMs)).split('\n');
  } catch (error) {
    console.warn(`🌐 Could not list the ${browser} tabs (${errorMessage(error)})`);
    return null;
  }
}

/** Shows `address` in a tab that `listTabs` gave, and brings it to the front. False when that was not done. */
export async function replacePageInTab(browser: string, tab: string, address: string): Promise<boolean> {
  const script = knownBrowsers.get(browser) === 'safari' ? replaceSafariTabScript : replaceChromiumTabScript;
  try {
    return (await runOnTab(browser, script, [tab, address])) === 'replaced';
  } catch (error) {
    console.warn(`🌐 Could not reuse the ${browser} tab (${errorMessage(error)})`);
    return false;
  }
}

/** Closes a tab that `listTabs` gave. False when that was not done. */
export async function closePageTab(browser: string, tab: string): Promise<boolean> {
  try {
    return (await runOnTab(browser, closeTabScript, [tab])) === 'closed';
  } catch (error) {
    console.warn(`🌐 Could not close the ${browser} tab (${errorMessage(error)})`);
    return false;
  }
}

/** The script finds the tab by its whole address, so tabs that have moved meanwhile cannot be mistaken for it. */
function runOnTab(browser: string, script: string, values: string[]): Promise<string> {
  return runAppleScript(addressedTo(browser, `${findTab}\n${script}`), values);
}
