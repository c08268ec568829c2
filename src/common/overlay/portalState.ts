import type { GlobalRect } from '../geometry/spaces';

/** The portal of an open conversation; its centre is in points of its display. */
export interface PortalState {
  displayBounds: GlobalRect;
  centerX: number;
  centerY: number;
  radius: number;
  phase: 'opening' | 'open' | 'closing';
}
