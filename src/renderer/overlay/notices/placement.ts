import type { DisplayPoint } from '@common/geometry/spaces';
import type { PortalState } from '@common/overlay/portalState';

const captionGap = 48;
const captionGapBelowPortal = 34;
/** Past this x the widest caption fits on the orb's left. */
const captionSideSwitchX = 420;
const pillGap = 40;
const pillRoomBelow = 90;

/** Puts the point of an element given by `anchor` (shares of its own size) on a whole point, where text is crisp. */
function pinned(x: number, y: number, anchor: string): string {
  return `translate(${Math.round(x)}px, ${Math.round(y)}px) translate(${anchor})`;
}

export function captionTransform({ x, y }: DisplayPoint, portal: PortalState | null): string {
  if (portal) return pinned(portal.centerX, portal.centerY + portal.radius + captionGapBelowPortal, '-50%, 0');
  return x > captionSideSwitchX ? pinned(x - captionGap, y, '-100%, -50%') : pinned(x + captionGap, y, '0, -50%');
}

/** Under the orb, or above it near the display's bottom. A pill stacks beyond `pillsBefore` others. */
export function recordingPillTransform({ x, y }: DisplayPoint, displayHeight: number, pillsBefore = 0): string {
  const gap = pillGap * (1 + pillsBefore);
  return y + pillRoomBelow > displayHeight ? pinned(x, y - gap, '-50%, -100%') : pinned(x, y + gap, '-50%, 0');
}
