/*
 * Starts apps, and opens and closes web pages while keeping to one remembered page. Opening lists
 * the browser's tabs, looks for the remembered page among them, and either puts the new address in
 * that tab or hands it to the system to open. The tabs that were there beforehand go into the new
 * page's mark, which is what later tells it from the user's tabs. Closing uses the same mark and
 * forgets the page.
 */
import { hourMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { ToolInput } from '@main/brain/tools/pavuTools';
import type { ToolResult } from '@main/brain/tools/toolResult';
import { defaultBrowserName, hostKeyOf } from '@main/screen/apps/browsers';
import { closePageTab, listTabs, replacePageInTab } from '@main/screen/apps/browserTabs';
import { findOwnTab, markTab, type TabMark } from '@main/screen/apps/ownTab';
import { startApp } from '@main/screen/apps/startApp';
import { desktop } from '@platform/desktop';
import type { ActingFrame } from './actingFrame';
import type { Action } from './action';

/**
 * Limits reuse by openUrl only; closePage takes the remembered page at any age.
 */
const openedPageMaximumAgeMs = 2 * hourMs;
const openingPauseMs = 800;
/** With no tab to reuse, a page does not wait for a busy browser, or for the system to ask about scripting it. */
const briefListingMs = secondMs;

interface OpenedPage {
  mark: TabMark;
  browser: string | null;
  openedAt: number;
}

/** Opens apps and pages. Each page takes the tab of the one before, so that two are never left playing side by side. */
export class OpeningTools {
  /**
   * Holds the latest page alone: opening another, even in a new tab, drops the earlier one from
   * memory and leaves its tab open.
   */
  private openedPage: OpenedPage | null = null;

  constructor(private readonly frame: ActingFrame) {}

  openApp({ name }: ToolInput<'open_app'>): Promise<ToolResult> {
    return this.frame.runAction(`Open ${name}`, async (action) => {
      try {
        await startApp(name);
      } catch (error) {
        console.warn(`⚠️ Could not open ${name}:`, errorMessage(error));
        throw new Error(`Couldn't open "${name}".`);
      }
      await action.pause(openingPauseMs);
      return `Opened ${name}.`;
    });
  }

  openUrl({ url, new_tab: wantsNewTab }: ToolInput<'open_url'>): Promise<ToolResult> {
    return this.frame.runAction(`Open ${url}`, async (action) => {
      // Gives null for a malformed address instead of throwing, so that case ends in the same
      // message as a scheme such as file:.
      const address = URL.parse(url);
      if (address?.protocol !== 'http:' && address?.protocol !== 'https:') {
        throw new Error('Only http and https links can be opened.');
      }

      const earlier = wantsNewTab ? null : this.recentPage();
      const { browser, isReplaced, otherTabs } = await showPage(action, address, earlier);
      // The tabs were listed before the page opened, so the mark can tell an identical address of
      // the user's from this one. The two hours start again with each page.
      this.openedPage = { mark: markTab(address, otherTabs), browser, openedAt: Date.now() };
      await action.pause(openingPauseMs);
      return isReplaced
        ? `Opened ${address.href} in the tab you had open in ${browser}; the earlier page there is gone.`
        : `Opened ${address.href} in a new tab in ${browser ?? 'the default browser'}.`;
    });
  }

  closePage(): Promise<ToolResult> {
    return this.frame.runAction('Close the page Pavu opened', async (action) => {
      if (!this.openedPage) {
        throw new Error(
          "No page of yours is open. If something is playing, it's in a tab the user opened; say so instead of closing theirs.",
        );
      }
      const { mark, browser } = this.openedPage;
      const hostKey = hostKeyOf(mark.address);
      const tab = findOwnTab(mark, await listTabs(browser));
      action.turn.throwIfStopped();
      // Forgotten before the attempt, so a failed close is not tried again on a tab that may be
      // the user's. It comes after the stop check, so a stopped turn keeps the page.
      this.openedPage = null;
      if (browser && tab && (await closePageTab(browser, tab))) {
        return `Closed your ${hostKey} tab; anything playing there has stopped.`;
      }
      throw new Error(`Couldn't find your ${hostKey} tab in ${browser ?? 'the browser'}; it may already be closed.`);
    });
  }

  private recentPage(): OpenedPage | null {
    const page = this.openedPage;
    return page && Date.now() - page.openedAt < openedPageMaximumAgeMs ? page : null;
  }
}

/** In the earlier page's tab when that is surely Pavu's own, else in a new one. */
async function showPage(action: Action, address: URL, earlier: OpenedPage | null) {
  const browser = defaultBrowserName();
  // A page that might be reused is worth the listing's usual wait; with none, the brief limit
  // applies.
  const tabs = await (earlier?.browser ? listTabs(earlier.browser) : listTabs(browser, briefListingMs));
  const ownTab = earlier && findOwnTab(earlier.mark, tabs);
  action.turn.throwIfStopped();
  // If the replacement fails, control falls through and the page opens in a new tab.
  if (tabs && ownTab && earlier.browser && (await replacePageInTab(earlier.browser, ownTab, address.href))) {
    return { browser: earlier.browser, isReplaced: true, otherTabs: tabs.filter((tab) => tab !== ownTab) };
  }

  // The default browser may have changed since the earlier page. The new one opens in today's
  // default, so the mark needs that browser's tabs and not the ones already listed.
  const otherTabs = earlier?.browser && earlier.browser !== browser ? await listTabs(browser, briefListingMs) : tabs;
  // Checked again because the second listing may have taken time, and an opened page can't be
  // taken back.
  action.turn.throwIfStopped();
  await desktop().links.openExternal(address.href);
  return { browser, isReplaced: false, otherTabs };
}
