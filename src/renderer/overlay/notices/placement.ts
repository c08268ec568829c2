import type { Size } from '@common/geometry/rect';
import type { DisplayPoint } from '@common/geometry/spaces';
import type { PortalState } from '@common/overlay/portalState';

const captionGap = 48;
const captionGapBelowPortal = 34;
/** Past this x the widest caption fits on the orb's left. */
const captionSideSwitchX = 420;
const labelGap = 32;
const pillGap = 40;
const pillRoomBelow = 90;
const edgeMargin = 8;

/** Points of an element, as percentages of its own size. */
const anchors = {
  top: { x: 50, y: 0 },
  bottom: { x: 50, y: 100 },
  left: { x: 0, y: 50 },
  right: { x: 100, y: 50 },
};

/**
 * Puts an element's anchor on a point, but keeps the element on the display: the orb lives close to the edge.
 * The percentages are of the element itself, so nothing has to be measured.
 */
function pin(anchor: keyof typeof anchors, x: number, y: number, display: Size): string {
  const along = (position: number, percent: number, extent: number) =>
    `round(clamp(${edgeMargin}px, ${Math.round(position)}px - ${percent}%, ${extent - edgeMargin}px - 100%), 1px)`;
  return `translate(${along(x, anchors[anchor].x, display.width)}, ${along(y, anchors[anchor].y, display.height)})`;
}

export function captionTransform({ x, y }: DisplayPoint, portal: PortalState | null, display: Size): string {
  if (portal) return pin('top', portal.centerX, portal.centerY + portal.radius + captionGapBelowPortal, display);
  return x > captionSideSwitchX ? pin('right', x - captionGap, y, display) : pin('left', x + captionGap, y, display);
}

/** Under the orb, or above it near the display's bottom. */
function underOrb({ x, y }: DisplayPoint, gap: number, display: Size): string {
  return y + pillRoomBelow > display.height ? pin('bottom', x, y - gap, display) : pin('top', x, y + gap, display);
}

export function pointLabelTransform(orbPosition: DisplayPoint, display: Size): string {
  return underOrb(orbPosition, labelGap, display);
}

/** A pill stacks beyond `pillsBefore` others. */
export function recordingPillTransform(orbPosition: DisplayPoint, display: Size, pillsBefore = 0): string {
  return underOrb(orbPosition, pillGap * (1 + pillsBefore), display);
}
