import type { Point } from '@common/geometry/point';
import { boundsOfPoints, inflateRect, overlapArea, type Rect } from '@common/geometry/rect';
import { isSolidObstacle, type Placement } from './paperGeometry';
import { lineCrosses } from './polylines';
import { RowIndex } from './rowIndex';
import { shapeOutline } from './shapeOutline';

export const obstacleMargin = 4;
/** A line through a label is as bad as having this many square units of it covered. */
const crossingCost = 200;

/** What labels keep clear of: solid things, drawn lines, and each other. */
export class Obstacles {
  private readonly index = new RowIndex<{ box: Rect; line: Point[] | null }>();

  constructor(placements: Placement[]) {
    for (const placement of placements) {
      const { item, geometry } = placement;
      if (isSolidObstacle(placement)) this.addBox(inflateRect(geometry.box, obstacleMargin));
      else if (item.kind === 'shape' && geometry.kind === 'shape') this.addLine(shapeOutline(item, geometry));
    }
  }

  addBox(box: Rect): void {
    this.index.add({ box, line: null });
  }

  addLine(line: Point[], bounds = boundsOfPoints(line)): void {
    this.index.add({ box: bounds, line });
  }

  /** 0 for a box that lies clear. */
  costOf(box: Rect): number {
    let cost = 0;
    for (const obstacle of this.index.overlapping(box)) {
      if (!obstacle.line) cost += overlapArea(box, obstacle.box);
      else if (lineCrosses(obstacle.line, box)) cost += crossingCost;
    }
    return cost;
  }
}
