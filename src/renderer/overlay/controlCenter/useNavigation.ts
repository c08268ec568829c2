/*
 * Holds the control center's navigation state and resets or redirects it when the signed-in user
 * or the route nonce changes.
 */
import type { CompanionState } from '@common/companion/companionState';
import type { ControlCenterRoute } from '@common/controlCenter/route';
import { useState } from 'react';
import { applyRoute, firstNavigation, type Navigate, type Navigation, navigated } from './navigation';

/** A new route or user is taken up while rendering, so that what was selected before never shows for a frame. */
export function useNavigation(
  route: ControlCenterRoute | undefined,
  routeNonce: number | undefined,
  state: CompanionState,
): [Navigation, Navigate] {
  const [navigation, setNavigation] = useState(firstNavigation);
  const navigate: Navigate = (changes) => setNavigation((current) => navigated(current, changes));

  const [userId, setUserId] = useState(state.account.userId);
  // This runs before the route is applied. The updates queue in order, so a selection that arrives
  // with a new route outlives the reset.
  if (state.account.userId !== userId) {
    setUserId(state.account.userId);
    navigate({ selectedPlaceId: null, selectedMeetingId: null });
  }

  // It starts undefined, so a nonce present at the first render is applied at once. Afterwards
  // only a changed nonce counts: a new `route` object under the same nonce is ignored.
  const [appliedNonce, setAppliedNonce] = useState<number>();
  if (routeNonce !== appliedNonce) {
    setAppliedNonce(routeNonce);
    setNavigation((current) => applyRoute(current, route, state));
  }

  return [navigation, navigate];
}
