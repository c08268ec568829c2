import type { Point } from '@common/geometry/point';
import { inflateRect, type Rect, roundRect, type Size, unionOfRects } from '@common/geometry/rect';
import type { DisplayRect } from '@common/geometry/spaces';
import type { StageBounds } from '../frameInfo';

const pillHeight = 34;
export const pillRise = 44;
const pillDrop = 10;
const pillEdgeMargin = 4;
const hitMargin = 16;
const hitHeadroom = 56;

/** The middle of the title pill's top edge: above the model, or below it when there is no room there. */
export function pillPosition(bounds: StageBounds, stageHeight: number): Point {
  const above = bounds.top - pillRise;
  const y = above >= pillEdgeMargin ? above : Math.min(stageHeight - pillHeight, bounds.bottom + pillDrop);
  return { x: (bounds.left + bounds.right) / 2, y };
}

/** What takes the mouse: the model with a margin, and its pill wherever that sits. */
export function hitRectOf(bounds: StageBounds, stage: DisplayRect, pillWidth: number): DisplayRect {
  const { x, y, width, height } = inflateRect(withinStage(bounds, stage), hitMargin);
  const model = { x, y: y + hitMargin - hitHeadroom, width, height: height + hitHeadroom - hitMargin };
  const top = pillPosition(bounds, stage.height);
  const both = unionOfRects([model, { x: top.x - pillWidth / 2, y: top.y, width: pillWidth, height: pillHeight }]);
  return roundRect({ ...both, x: stage.x + both.x, y: stage.y + both.y });
}

function withinStage({ left, right, top, bottom }: StageBounds, stage: Size): Rect {
  const x = Math.max(0, left);
  const y = Math.max(0, top);
  return { x, y, width: Math.min(stage.width, right) - x, height: Math.min(stage.height, bottom) - y };
}
