import type { PavuBridge } from '@bridge/pageSide';
import type { AppAction } from '@common/actions/appAction';
import type { OverlayAction } from '@common/actions/overlayAction';

declare global {
  /** Put there by the bridge script before the page runs: a page's only way to the main process. */
  var pavu: PavuBridge;
}

export function sendAction(action: AppAction): void {
  pavu.sendAction(action);
}

export function sendOverlayAction(action: OverlayAction): void {
  pavu.sendOverlayAction(action);
}
