/*
 * Passes typed actions from the pages' components on to the `pavu` bridge, returning nothing.
 */
import type { AppAction } from '@common/actions/appAction';
import type { OverlayAction } from '@common/actions/overlayAction';

export function sendAction(action: AppAction): void {
  pavu.sendAction(action);
}

export function sendOverlayAction(action: OverlayAction): void {
  pavu.sendOverlayAction(action);
}
