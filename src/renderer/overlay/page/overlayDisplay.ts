/*
 * Turns the init info into the display record that the page's other code shares. Bounds stay in
 * global coordinates, the work area is converted to the page's own, and the key is what events and
 * state are matched against.
 */
import { displayKeyFor } from '@common/geometry/displayKey';
import { type DisplayRect, type GlobalRect, globalRectToDisplay } from '@common/geometry/spaces';
import type { OverlayInitInfo } from '@common/overlay/overlayEvent';

/** The display that a page covers. Its points are the page's own coordinates. */
export interface OverlayDisplay {
  key: string;
  width: number;
  height: number;
  bounds: GlobalRect;
  workArea: DisplayRect;
}

export function overlayDisplayFor({ displayBounds, workArea }: OverlayInitInfo): OverlayDisplay {
  return {
    key: displayKeyFor(displayBounds),
    width: displayBounds.width,
    height: displayBounds.height,
    bounds: displayBounds,
    workArea: globalRectToDisplay(workArea, displayBounds),
  };
}
