import { inflateRect, overlapArea, type Rect } from '@common/geometry/rect';
import { isSolidObstacle, type Placement } from './paperGeometry';

export const obstacleMargin = 4;

/** What labels keep clear of. Each label joins it as it is placed. */
export class Obstacles {
  private readonly boxes: Rect[];

  constructor(placements: Placement[]) {
    this.boxes = placements.filter(isSolidObstacle).map(({ geometry }) => inflateRect(geometry.box, obstacleMargin));
  }

  add(box: Rect): void {
    this.boxes.push(box);
  }

  /** The area of the box that lies on obstacles. */
  coverOf(box: Rect): number {
    let area = 0;
    for (const obstacle of this.boxes) area += overlapArea(box, obstacle);
    return area;
  }
}
