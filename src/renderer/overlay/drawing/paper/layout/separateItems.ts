import { inflateRect, overlapArea, type Rect, rectArea, rectsOverlap } from '@common/geometry/rect';
import { oncePerItem } from './oncePerItem';
import { hasWords, isSolidObstacle, type Placement, shiftGeometry } from './paperGeometry';

const meetingMargin = 3;
const meetingShare = 0.1;
const turnGap = 10;
const maximumTurnPushes = 3;
const sidestepGaps = { across: 10, down: 8 };
const maximumSidesteps = 4;

const shifted = oncePerItem(shiftGeometry);

/** A graze does not count. */
function meets(box: Rect, other: Rect): boolean {
  if (!rectsOverlap(box, other, meetingMargin)) return false;
  return overlapArea(inflateRect(box, meetingMargin), other) > meetingShare * Math.min(rectArea(box), rectArea(other));
}

/** A later turn that lands on an earlier one moves down as one block, so that its own picture keeps its shape. */
export function pushTurnsDown(placements: Placement[]): void {
  const earlier: Rect[] = [];
  for (const group of new Set(placements.map((placement) => placement.group))) {
    const members = placements.filter((placement) => placement.group === group);
    const solidBoxes = () => members.filter(isSolidObstacle).map(({ geometry }) => geometry.box);
    for (let pushes = 0; pushes < maximumTurnPushes; pushes++) {
      const push = pushToClear(solidBoxes(), earlier);
      if (push === 0) break;
      for (const member of members) member.geometry = shifted(member.geometry, 0, push);
    }
    earlier.push(...solidBoxes());
  }
}

function pushToClear(boxes: Rect[], earlier: Rect[]): number {
  let push = 0;
  for (const box of boxes) {
    for (const other of earlier) if (meets(box, other)) push = Math.max(push, other.y + other.height + turnGap - box.y);
  }
  return push;
}

/** Words that lie on earlier words step aside by the shortest way. */
export function separateWords(placements: Placement[]): void {
  const settled: Rect[] = [];
  for (const placement of placements.filter(hasWords)) {
    for (let steps = 0; steps < maximumSidesteps; steps++) {
      const { box } = placement.geometry;
      const hit = settled.find((other) => meets(box, other));
      if (!hit) break;
      placement.geometry = shifted(placement.geometry, ...shortestSidestep(box, hit));
    }
    settled.push(placement.geometry.box);
  }
}

function shortestSidestep(box: Rect, hit: Rect): [dx: number, dy: number] {
  const room = inflateRect(hit, sidestepGaps.across, sidestepGaps.down);
  const steps: [number, number][] = [
    [room.x - box.x - box.width, 0],
    [room.x + room.width - box.x, 0],
    [0, room.y - box.y - box.height],
    [0, room.y + room.height - box.y],
  ];
  // Equal ways must not be told apart by rounding, or a gliding item would flip between them.
  const length = (step: [number, number]) => Math.round(Math.hypot(...step) * 1000);
  return steps.reduce((best, step) => (length(step) < length(best) ? step : best));
}
