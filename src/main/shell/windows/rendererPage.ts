import { type PushedValue, type PushName, pushToPage } from '@bridge/mainSide';
import type { PageName } from '@common/pages/pageName';
import type { DesktopWindow } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { baseURLVariable } from '../environment';
import { oncePerDesktop } from '../userData';

const openPages = oncePerDesktop(() => new Map<DesktopWindow, PageName>());

export function loadRendererPage(window: DesktopWindow, page: PageName, query?: Record<string, string>): void {
  const pages = openPages().set(window, page);
  window.events.once('closed', () => pages.delete(window));
  // A page gets the whole bridge, so an installed app never takes one from an address in its environment.
  const serverURL = desktop().app.isPackaged ? undefined : baseURLVariable('PAVU_PAGE_SERVER_URL');
  window.load({ page, query, serverURL });
}

/** Pushes to every open window that shows this page. */
export function pushToPages<Name extends PushName>(page: PageName, name: Name, value: PushedValue<Name>): void {
  for (const [window, shown] of openPages()) {
    if (shown === page) pushToPage(window.webContents, name, value);
  }
}
