import { type PushedValue, type PushName, pushToPage } from '@bridge/mainSide';
import { minuteMs } from '@common/durations';
import type { PageName } from '@common/pages/pageName';
import type { DesktopWindow } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { baseURLVariable } from '../environment';
import { oncePerDesktop } from '../oncePerDesktop';

/** A page that crashes at every start is given up; one that crashes now and then in weeks of running is not. */
const maximumReloads = 3;
const crashMemoryMs = 10 * minuteMs;

const openPages = oncePerDesktop(() => new Map<DesktopWindow, PageName>());

export function loadRendererPage(window: DesktopWindow, page: PageName, query?: Record<string, string>): void {
  const pages = openPages().set(window, page);
  window.events.once('closed', () => pages.delete(window));
  // A page gets the whole bridge, so an installed app never takes one from an address in its environment.
  const serverURL = desktop().app.isPackaged ? undefined : baseURLVariable('PAVU_PAGE_SERVER_URL');
  const load = () => window.load({ page, query, serverURL });
  window.events.on('loadFailed', (reason) => console.warn(`⚠️ The ${page} page did not load: ${reason}`));
  window.events.on('crashed', (reason) => console.warn(`⚠️ The ${page} page crashed: ${reason}`));
  reloadAfterCrashes(window, load);
  load();
}

function reloadAfterCrashes(window: DesktopWindow, load: () => void): void {
  let crashTimes: number[] = [];
  window.events.on('crashed', () => {
    const now = Date.now();
    crashTimes = [...crashTimes.filter((time) => now - time < crashMemoryMs), now];
    if (crashTimes.length <= maximumReloads) load();
  });
}

/** Pushes to every open window that shows this page. */
export function pushToPages<Name extends PushName>(page: PageName, name: Name, value: PushedValue<Name>): void {
  for (const [window, shown] of openPages()) {
    if (shown === page) pushToPage(window.webContents, name, value);
  }
}
