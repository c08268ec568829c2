/*
 * Carries out the model's requests to open an app, open a web page or close the page opened last.
 * Every request runs as an action of the shared frame, and errors thrown inside are worded for the
 * model to read. Opening a page records its host and browser, and that single record decides which
 * tab the next page may replace and which one may be closed.
 */
import { hourMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { ToolInput } from '@main/brain/tools/pavuTools';
import type { ToolResult } from '@main/brain/tools/toolResult';
import { desktop } from '@platform/desktop';
import { defaultBrowserName, hostKeyOf, isKnownBrowser } from '../../apps/browsers';
import { closePageTab, replacePageInTab } from '../../apps/browserTabs';
import { startApp } from '../../apps/startApp';
import type { ActingFrame } from './actingFrame';

const openedPageMaximumAgeMs = 2 * hourMs;
const openingPauseMs = 800;

interface OpenedPage {
  hostKey: string;
  browser: string | null;
  openedAt: number;
}

/** Opens apps and pages. Each page takes the tab of the one before, so that two are never left playing side by side. */
export class OpeningTools {
  /**
   * Holds the latest page only, so a page opened earlier in another tab can no longer be closed or
   * replaced from here.
   */
  private openedPage: OpenedPage | null = null;

  constructor(private readonly frame: ActingFrame) {}

  openApp({ name }: ToolInput<'open_app'>): Promise<ToolResult> {
    return this.frame.runAction(`Open ${name}`, async (action) => {
      try {
        await startApp(name);
      } catch (error) {
        console.warn(`⚠️ Could not open ${name}:`, errorMessage(error));
        // The real cause goes to the log, while the model gets a short sentence.
        throw new Error(`Couldn't open "${name}".`);
      }
      await action.pause(openingPauseMs);
      return `Opened ${name}.`;
    });
  }

  openUrl({ url, new_tab: wantsNewTab }: ToolInput<'open_url'>): Promise<ToolResult> {
    return this.frame.runAction(`Open ${url}`, async (action) => {
      // `URL.parse` gives null for a malformed address instead of throwing, so that case ends in
      // the same error as a wrong scheme.
      const address = URL.parse(url);
      if (address?.protocol !== 'http:' && address?.protocol !== 'https:') {
        throw new Error('Only http and https links can be opened.');
      }

      const earlier = wantsNewTab ? null : this.recentPage();
      // The tab is looked for only if there is a recent page in a known browser. If it is not
      // found, the page opens as a new one.
      const isReplaced =
        earlier !== null &&
        isKnownBrowser(earlier.browser) &&
        (await replacePageInTab(earlier.browser, earlier.hostKey, address.href));
      if (!isReplaced) {
        // The user may have stopped the turn while the tab was being looked for, and an opened
        // link cannot be taken back.
        action.turn.throwIfStopped();
        await desktop().links.openExternal(address.href);
      }

      // A replaced page stays in the browser it was in, even if the default browser has changed
      // since.
      const browser = isReplaced ? earlier.browser : defaultBrowserName();
      // Recorded before the pause, so the page is remembered even if the pause throws. A
      // replacement renews the time as well, so the two hours run from the latest opening.
      this.openedPage = { hostKey: hostKeyOf(address), browser, openedAt: Date.now() };
      await action.pause(openingPauseMs);
      return isReplaced
        ? `Opened ${address.href} in the tab you had open in ${browser}; the earlier page there is gone.`
        : `Opened ${address.href} in a new tab in ${browser ?? 'the default browser'}.`;
    });
  }

  closePage(): Promise<ToolResult> {
    return this.frame.runAction('Close the page Pavu opened', async () => {
      if (!this.openedPage) {
        throw new Error(
          "No page of yours is open. If something is playing, it's in a tab the user opened; say so instead of closing theirs.",
        );
      }
      const { hostKey, browser } = this.openedPage;
      // Forgotten before the attempt, so a failed close is not tried again: the next request hears
      // that no page is open.
      this.openedPage = null;
      if (isKnownBrowser(browser) && (await closePageTab(browser, hostKey))) {
        return `Closed your ${hostKey} tab; anything playing there has stopped.`;
      }
      throw new Error(`Couldn't find your ${hostKey} tab in ${browser ?? 'the browser'}; it may already be closed.`);
    });
  }

  /**
   * The age limit holds for reuse only; `closePage` reads the record directly and will close an
   * older page too.
   */
  private recentPage(): OpenedPage | null {
    const page = this.openedPage;
    return page && Date.now() - page.openedAt < openedPageMaximumAgeMs ? page : null;
  }
}
