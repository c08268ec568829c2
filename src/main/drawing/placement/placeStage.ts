import type { Point } from '@common/geometry/point';
import { overlapArea, rectCenter, type Size } from '@common/geometry/rect';
import type { DisplayRect } from '@common/geometry/spaces';
import { sum } from '@common/numbers';
import { followupsRoom, topRoom } from './displayRoom';

const margin = 8;
const clearance = 12;
const aspect = 1.42;
/** The free region is worth aiming at when it holds this share of the stage each way. */
const usefulFreeShare = 0.55;
const restingHeightShare = 0.55;
/** An earlier candidate is the nicer place, and is given up only for a real gain. */
const negligibleArea = 1;

/** Where a new 3-D stage covers the least of the cards and stages that are up. */
export function placeStage(free: DisplayRect | null, obstacles: DisplayRect[], display: Size): DisplayRect {
  const height = Math.round(Math.min((display.height - topRoom) * 0.62, display.height * 0.54));
  const width = Math.round(Math.min(display.width * 0.9, height * aspect));
  const centeredOn = ({ x, y }: Point): DisplayRect => ({
    x: Math.round(Math.max(margin, Math.min(x - width / 2, display.width - width - margin))),
    y: Math.round(Math.max(topRoom, Math.min(y - height / 2, display.height - height - followupsRoom))),
    width,
    height,
  });
  const cost = (rect: DisplayRect) => sum(obstacles.map((obstacle) => overlapArea(rect, obstacle)));

  const isFreeUseful = free && free.width >= usefulFreeShare * width && free.height >= usefulFreeShare * height;
  const y = display.height * restingHeightShare;
  const centers: Point[] = [
    ...(isFreeUseful ? [rectCenter(free)] : []),
    { x: display.width / 2, y },
    { x: display.width - width / 2 - margin, y },
    { x: width / 2 + margin, y },
    ...obstacles.flatMap((obstacle) => [
      { x: obstacle.x + obstacle.width + width / 2 + clearance, y: rectCenter(obstacle).y },
      { x: obstacle.x - width / 2 - clearance, y: rectCenter(obstacle).y },
    ]),
  ];
  return centers.map(centeredOn).reduce((best, next) => (cost(next) < cost(best) - negligibleArea ? next : best));
}
