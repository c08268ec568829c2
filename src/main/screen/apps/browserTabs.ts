import { errorMessage } from '@common/errors';
import { desktop } from '@platform/desktop';
import { addressedTo, runAppleScript } from '../macos/osascript';
import closeTabScript from '../macos/scripts/tabs/closeTab.applescript?raw';
import findTab from '../macos/scripts/tabs/findTab.applescript?raw';
import listTabsScript from '../macos/scripts/tabs/listTabs.applescript?raw';
import replaceChromiumTabScript from '../macos/scripts/tabs/replaceChromiumTab.applescript?raw';
import replaceSafariTabScript from '../macos/scripts/tabs/replaceSafariTab.applescript?raw';
import { hostKeyOf, isKnownBrowser, knownBrowsers } from './browsers';

/** Shows `address` in the first tab of that host, and brings it to the front. False when that was not done. */
export async function replacePageInTab(browser: string, hostKey: string, address: string): Promise<boolean> {
  const script = knownBrowsers.get(browser) === 'safari' ? replaceSafariTabScript : replaceChromiumTabScript;
  try {
    return (await runOnTab(browser, hostKey, script, [address])) === 'replaced';
  } catch (error) {
    console.warn(`🌐 Could not reuse the ${browser} tab (${errorMessage(error)})`);
    return false;
  }
}

/** Closes the first tab of that host. False when that was not done. */
export async function closePageTab(browser: string, hostKey: string): Promise<boolean> {
  try {
    return (await runOnTab(browser, hostKey, closeTabScript)) === 'closed';
  } catch (error) {
    console.warn(`🌐 Could not close the ${browser} tab (${errorMessage(error)})`);
    return false;
  }
}

/**
 * The tab is chosen here, where addresses can be parsed: "x.com" is neither "box.com" nor a search for it.
 * The script then finds it by its whole address, so tabs that have moved meanwhile cannot be mistaken for it.
 */
async function runOnTab(
  browser: string,
  hostKey: string,
  script: string,
  values: string[] = [],
): Promise<string | null> {
  if (desktop().os !== 'darwin' || !isKnownBrowser(browser)) return null;
  const addresses = (await runAppleScript(addressedTo(browser, listTabsScript))).split('\n');
  const tabAddress = addresses.find((address) => URL.canParse(address) && hostKeyOf(new URL(address)) === hostKey);
  return tabAddress ? runAppleScript(addressedTo(browser, `${findTab}\n${script}`), [tabAddress, ...values]) : null;
}
