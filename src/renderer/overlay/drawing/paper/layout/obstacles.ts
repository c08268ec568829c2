import type { Point } from '@common/geometry/point';
import { boundsOfPoints, inflateRect, overlapArea, type Rect, rectsOverlap } from '@common/geometry/rect';
import { isSolidObstacle, type Placement } from './paperGeometry';
import { lineCrosses } from './polylines';
import { shapeOutline } from './shapeOutline';

export const obstacleMargin = 4;
/** A line through a label is as bad as having this many square units of it covered. */
const crossingCost = 200;

/** What labels keep clear of: solid things, drawn lines, and each other. */
export class Obstacles {
  private readonly boxes: Rect[] = [];
  private readonly lines: { points: Point[]; bounds: Rect }[] = [];

  constructor(placements: Placement[]) {
    for (const placement of placements) {
      const { item, geometry } = placement;
      if (isSolidObstacle(placement)) this.addBox(inflateRect(geometry.box, obstacleMargin));
      else if (item.kind === 'shape' && geometry.kind === 'shape') this.addLine(shapeOutline(item, geometry));
    }
  }

  addBox(box: Rect): void {
    this.boxes.push(box);
  }

  addLine(points: Point[], bounds = boundsOfPoints(points)): void {
    this.lines.push({ points, bounds });
  }

  /** 0 for a box that lies clear. */
  costOf(box: Rect): number {
    let cost = 0;
    for (const obstacle of this.boxes) if (rectsOverlap(box, obstacle)) cost += overlapArea(box, obstacle);
    for (const { points, bounds } of this.lines)
      if (rectsOverlap(box, bounds) && lineCrosses(points, box)) cost += crossingCost;
    return cost;
  }
}
