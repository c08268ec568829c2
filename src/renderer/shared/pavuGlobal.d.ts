import type { PavuBridge } from '@bridge/pageSide';

declare global {
  /** Put there by the bridge script before the page runs: a page's only way to the main process. */
  var pavu: PavuBridge;
}
