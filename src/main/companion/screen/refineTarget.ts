/*
 * Replaces a rough global point with a more exact one where it can. The steps run in order and
 * each gives null to pass the target on: first the menu bar items, then a zoomed look by the
 * model, and at last the rough point itself. Each call logs the path of the coordinates and the
 * time it took.
 */
import { distance, type Point } from '@common/geometry/point';
import { type GlobalPoint, globalToDisplay } from '@common/geometry/spaces';
import type { ModelClient } from '@main/brain/modelClient';
import { getMenuBarItems } from '@main/screen/pointing/menuBarItems';
import { findMenuBarItem, menuBarItemCentreOn } from '@main/screen/pointing/menuBarTargets';
import { refinePointWithZoom, shouldRefine } from '@main/screen/pointing/refinePoint';
import type { RoughTarget } from '@main/toolkit/toolkitHost';

const menuBarBudgetMs = 400;
/**
 * Both limits are exclusive: a distance of 320 or a height of 60 no longer counts.
 */
const menuBarNearness = 320;
const menuBarBandHeight = 60;

interface ExactTarget {
  point: GlobalPoint;
  /**
   * Used only in the log, to tell which step gave the point.
   */
  source: string;
}

/** The brain's coordinates are near the target; the system's menu bar or a zoomed second look makes them exact. */
export async function refineTarget(target: RoughTarget, modelClient: ModelClient | null): Promise<GlobalPoint> {
  const startedAt = Date.now();
  const rough = { point: target.roughGlobalPoint, source: 'rough' };
  // The zoom is not even started when the menu bar has an answer, which spares the request to the
  // model.
  const exact = (await fromMenuBar(target)) ?? (await fromZoom(target, modelClient)) ?? rough;
  console.log(`🎯 ${describeRefinement(target, exact)} in ${Date.now() - startedAt}ms`);
  return exact.point;
}

async function fromMenuBar({ capture, roughGlobalPoint, label }: RoughTarget): Promise<ExactTarget | null> {
  // An empty label skips the lookup of the items altogether.
  const item = label && findMenuBarItem(await getMenuBarItems(menuBarBudgetMs), label);
  if (!item) return null;
  const point = menuBarItemCentreOn(item, capture.displayBounds);
  // Measured from the top of the captured display: on one that starts at y -100, a point at y -50
  // is 50 down and in the band.
  const isInBand = roughGlobalPoint.y - capture.displayBounds.y < menuBarBandHeight;
  const isNear = distance(point, roughGlobalPoint) < menuBarNearness;
  // Either is enough. In the band, the item may be far off to the side; below it, the rough point
  // has to be near. A matching label alone does not move a point elsewhere on the screen.
  return isInBand || isNear ? { point, source: `menu bar item ${item.name}` } : null;
}

async function fromZoom(target: RoughTarget, modelClient: ModelClient | null): Promise<ExactTarget | null> {
  const { capture, roughGlobalPoint: globalPoint, label } = target;
  // Without a client, or with a label not worth refining, the rough point stands.
  if (!modelClient || !shouldRefine(label)) return null;
  const point = await refinePointWithZoom({ globalPoint, label, display: capture.displayBounds, modelClient });
  return point && { point, source: 'zoom' };
}

/**
 * Shows the same target in each space in turn, screenshot, global and local to the display, so a
 * wrong conversion can be told from a wrong guess.
 */
function describeRefinement(target: RoughTarget, { point, source }: ExactTarget): string {
  const { displayBounds: display, screenshotWidthInPixels, screenshotHeightInPixels } = target.capture;
  const at = ({ x, y }: Point) => `${Math.round(x)},${Math.round(y)}`;
  return [
    `${target.label || '?'}: ${at(target.screenshotPoint)} of ${screenshotWidthInPixels}×${screenshotHeightInPixels}`,
    `on display ${at(display)} ${display.width}×${display.height}`,
    `→ ${at(target.roughGlobalPoint)} → ${source} ${at(point)} (local ${at(globalToDisplay(point, display))})`,
  ].join(' ');
}
