import { hostKeyOf } from './browsers';

/** What can tell the tab that Pavu opened from the user's. */
export interface TabMark {
  address: URL;
  /** Its host when no tab of that host was open before, else its address unless that was open too. */
  knownBy: 'host' | 'address' | 'nothing';
}

/** `otherTabs` are those open just before the page, or null when they could not be listed. */
export function markTab(address: URL, otherTabs: string[] | null): TabMark {
  if (!otherTabs) return { address, knownBy: 'address' };
  if (tabsLike(address, otherTabs, pageKeyOf).length > 0) return { address, knownBy: 'nothing' };
  return { address, knownBy: tabsLike(address, otherTabs, hostKeyOf).length > 0 ? 'address' : 'host' };
}

/** The marked tab's present address. Null when it is gone, or when a tab of the user's could be taken for it. */
export function findOwnTab({ address, knownBy }: TabMark, tabs: string[] | null): string | null {
  if (!tabs || knownBy === 'nothing') return null;
  const atAddress = tabsLike(address, tabs, pageKeyOf);
  const [tab = null, ...rivals] =
    atAddress.length === 0 && knownBy === 'host' ? tabsLike(address, tabs, hostKeyOf) : atAddress;
  return rivals.length === 0 ? tab : null;
}

function tabsLike(address: URL, tabs: string[], keyOf: (address: URL) => string): string[] {
  return tabs.filter((tab) => URL.canParse(tab) && keyOf(new URL(tab)) === keyOf(address));
}

/** Without what a site changes as it loads: the scheme, a "www." and a closing slash. */
function pageKeyOf(address: URL): string {
  return `${hostKeyOf(address)}:${address.port}${address.pathname.replace(/\/$/, '')}${address.search}${address.hash}`;
}
