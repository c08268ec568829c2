import type { ControlCenterRoute } from '@common/controlCenter/route';
import { sendOverlayAction } from '@renderer/shared/pavuBridge';

let pendingRoute: ControlCenterRoute | undefined;

/** Opens the box from inside the page. A toggle carries no route, so the route waits here for the opening. */
export function openControlCenterAt(route: ControlCenterRoute): void {
  pendingRoute = route;
  sendOverlayAction({ type: 'toggleSettingsBox' });
}

export function takePendingControlCenterRoute(): ControlCenterRoute | undefined {
  const route = pendingRoute;
  pendingRoute = undefined;
  return route;
}
