import type { CompanionState } from '@common/companion/companionState';
import { displayKeyFor } from '@common/geometry/displayKey';
import type { DisplayPoint, GlobalRect } from '@common/geometry/spaces';
import { homePositionOnDisplay } from '@common/overlay/orbHome';
import type { PortalState } from '@common/overlay/portalState';
import { createStore, type StoreApi } from 'zustand/vanilla';
import type { OverlayDisplay } from './overlayDisplay';

/** What the companion's state means for one display. */
export interface OrbPlacement {
  /** The orb lives on this display. */
  isHome: boolean;
  homePosition: DisplayPoint;
  /** Only a portal on this display. */
  portal: PortalState | null;
}

/** The little that makes the page render again. What changes on every frame stays out of it. */
export interface OverlayView extends OrbPlacement {
  pointLabel: string | null;
  welcomeCaption: string;
  /** Set once the window is about to go. */
  fadeOutDurationMs: number | null;
  isSettingsBoxShown: boolean;
  /** The box has been fully open for a moment, so that its content stands still. */
  isSettingsBoxSettled: boolean;
}

export type OverlayViewStore = StoreApi<OverlayView>;

export function createOverlayView(placement: OrbPlacement): OverlayViewStore {
  return createStore<OverlayView>(() => ({
    ...placement,
    pointLabel: null,
    welcomeCaption: '',
    fadeOutDurationMs: null,
    isSettingsBoxShown: false,
    isSettingsBoxSettled: false,
  }));
}

export function orbPlacementOn(display: OverlayDisplay, state: CompanionState | null): OrbPlacement {
  const isThisDisplay = (bounds?: GlobalRect | null) => (bounds ? displayKeyFor(bounds) === display.key : false);
  return {
    isHome: isThisDisplay(state?.homeDisplayBounds),
    homePosition: homePositionOnDisplay(state?.orbHomeByDisplay ?? {}, display.key, display),
    portal: state?.portal && isThisDisplay(state.portal.displayBounds) ? state.portal : null,
  };
}

/** Every state arrives as a fresh copy; only a real change may reach the components. */
export function updatePlacement(view: OverlayViewStore, placement: OrbPlacement): void {
  const current = view.getState();
  if (JSON.stringify({ ...current, ...placement }) !== JSON.stringify(current)) view.setState(placement);
}

export function isFadingOut(view: OverlayView): boolean {
  return view.fadeOutDurationMs !== null;
}

/** Whether what gathers around the orb (pills, panels, daughter orbs) may show. */
export function hasRoomAroundOrb(view: OverlayView): boolean {
  return view.isHome && !view.isSettingsBoxShown && !view.portal && !isFadingOut(view);
}
