import type { Point } from '@common/geometry/point';
import type { Size } from '@common/geometry/rect';
import type { DisplayPoint } from '@common/geometry/spaces';

const firstSlotDistance = 66;
const slotSpacing = 34;
/** Room for the last daughter's halo, and as much again to the display's edge. */
const endRoom = 48;
const bendPerSlot = 0.22;
const bendDepth = 9;

/** A gently curved row that leads away from the orb's home, along the nearest edge of the display. */
export function slotPositions(count: number, home: DisplayPoint, display: Size): DisplayPoint[] {
  const inward = inwardFromNearestEdge(home, display);
  const isUpright = inward.x !== 0;
  const reach = firstSlotDistance + (count - 1) * slotSpacing + endRoom;
  const direction = (isUpright ? home.y : home.x) > reach ? -1 : 1;

  return Array.from({ length: count }, (_, slot) => {
    const along = direction * (firstSlotDistance + slot * slotSpacing);
    const bend = Math.sin(slot * bendPerSlot) * bendDepth;
    return isUpright
      ? { x: home.x + inward.x * bend, y: home.y + along }
      : { x: home.x + along, y: home.y + inward.y * bend };
  });
}

function inwardFromNearestEdge({ x, y }: DisplayPoint, { width, height }: Size): Point {
  const edges = [
    { distance: x, inward: { x: 1, y: 0 } },
    { distance: width - x, inward: { x: -1, y: 0 } },
    { distance: y, inward: { x: 0, y: 1 } },
    { distance: height - y, inward: { x: 0, y: -1 } },
  ];
  return edges.reduce((nearest, edge) => (edge.distance < nearest.distance ? edge : nearest)).inward;
}
