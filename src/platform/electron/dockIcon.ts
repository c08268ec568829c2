import type { Dock } from 'electron';

/** Electron ignores a request to hide the icon that comes within a second of showing it. */
const settleMs = 1100;

/** Shows and hides the dock icon of macOS, so that it ends up as it was last asked to be. */
export function dockIconSwitch(dock: Pick<Dock, 'show' | 'hide'> | undefined): (isVisible: boolean) => void {
  let settledAt = 0;
  let pendingHide: NodeJS.Timeout | undefined;

  return (isVisible) => {
    clearTimeout(pendingHide);
    const waitMs = settledAt - Date.now();
    if (isVisible) {
      settledAt = Date.now() + settleMs;
      void dock?.show();
    } else if (waitMs > 0) {
      pendingHide = setTimeout(() => dock?.hide(), waitMs);
    } else {
      dock?.hide();
    }
  };
}
