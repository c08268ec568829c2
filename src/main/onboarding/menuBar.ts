import type { GlobalRect } from '@common/geometry/spaces';
import { desktop } from '@platform/desktop';

const minimumMenuBarHeight = 24;

/** A menu bar that hides itself takes nothing off the work area, and still covers what lies beneath it. */
export function menuBarHeightOf(displayBounds: GlobalRect): number {
  const { bounds, workArea } = desktop().displays.matching(displayBounds);
  return Math.max(minimumMenuBarHeight, workArea.y - bounds.y);
}
