import type { DesktopWindow, PageName } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { baseURLVariable } from '../environment';

export function loadRendererPage(window: DesktopWindow, page: PageName, query?: Record<string, string>): void {
  // A page gets the whole bridge, so an installed app never takes one from an address in its environment.
  const serverURL = desktop().app.isPackaged ? undefined : baseURLVariable('PAVU_PAGE_SERVER_URL');
  window.load({ page, query, serverURL });
}
