/*
 * Opens web pages outside the app: a page name becomes an address, and both ways of getting one
 * end in `openLink`, which checks the scheme.
 */
import { desktop } from '@platform/desktop';
import { remoteConfigService } from './cloud/remoteConfigService';
import { webBaseURL } from './environment';

const webPagePaths = new Map([
  ['account', '/account'],
  ['sign-up', '/sign-up'],
  ['download', '/#download'],
]);

export function openWebPage(page: string): void {
  const path = webPagePaths.get(page);
  const downloadUrl = remoteConfigService.config?.downloadUrl;
  // A configured download address wins only if it is https; otherwise "download" falls through to
  // the site's own "/#download". An unknown name opens nothing.
  if (page === 'download' && downloadUrl?.startsWith('https://')) openLink(downloadUrl);
  else if (path) openLink(webBaseURL() + path);
}

/** Only web addresses: any other scheme could start a program or open a file. */
export function openLink(address: string): void {
  // Text that does not parse gives null, which fails both comparisons and is dropped too.
  const url = URL.parse(address);
  if (url?.protocol !== 'http:' && url?.protocol !== 'https:') return;
  desktop()
    .links.openExternal(url.href)
    .catch((error) => console.warn('⚠️ Could not open a link:', error));
}
