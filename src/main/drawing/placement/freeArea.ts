import { type Rect, rectsOverlap } from '@common/geometry/rect';
import { type DisplayRect, displayRectToScreenshot, type ScreenshotRect } from '@common/geometry/spaces';
import type { DrawingScreen } from '../drawingScreen';

const minimumSlabSide = 40;
const minimumFreeSide = 60;
/** Width beyond this multiple of the height does not count, so that a roomy area beats a long strip. */
const widestUsefulAspect = 1.5;

/** The screen's empty area, less the cards and stages that are up (they are not in the screenshot). */
export function freeRegionAvoidingStages(screen: DrawingScreen, stages: DisplayRect[]): ScreenshotRect | null {
  if (!screen.freeRegion) return null;
  const obstacles = stages.map((stage) => displayRectToScreenshot(stage, screen));
  const free = largestFreePart(screen.freeRegion, obstacles);
  return free.width > minimumFreeSide && free.height > minimumFreeSide ? free : null;
}

/** Of width and height 0 when the obstacles leave nothing. */
function largestFreePart(region: Rect, obstacles: Rect[]): Rect {
  return obstacles.reduce(roomiestPartBeside, region);
}

function roomiestPartBeside(area: Rect, obstacle: Rect): Rect {
  if (!rectsOverlap(area, obstacle)) return area;
  const [roomiest] = slabsBeside(area, obstacle)
    .filter((slab) => slab.width > minimumSlabSide && slab.height > minimumSlabSide)
    .sort((first, second) => roominess(second) - roominess(first));
  return roomiest ?? { ...area, width: 0, height: 0 };
}

function slabsBeside(area: Rect, obstacle: Rect): Rect[] {
  const right = obstacle.x + obstacle.width;
  const bottom = obstacle.y + obstacle.height;
  return [
    { ...area, width: obstacle.x - area.x },
    { ...area, x: right, width: area.x + area.width - right },
    { ...area, height: obstacle.y - area.y },
    { ...area, y: bottom, height: area.y + area.height - bottom },
  ];
}

function roominess({ width, height }: Rect): number {
  return Math.min(width, widestUsefulAspect * height) * height;
}
