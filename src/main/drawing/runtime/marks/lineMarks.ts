/*
 * Draws lines, paths and arrows. Arguments that give no usable points or target yield null and no
 * mark. An arrow between targets runs from edge to edge, and an arrow to a single target gets a
 * tail chosen by sampling how much each candidate shaft would cross. All of them end in
 * `screen.addMark`, with the bounds of their points as the extent.
 */
import type { PointPair } from '@common/drawing/screenMark';
import { pointFromPair } from '@common/geometry/point';
import { boundsOfPoints } from '@common/geometry/rect';
import { isFiniteNumber } from '@common/numbers';
import { type Box, maximumPathPoints } from '../../protocol';
import { numberOr, optionsOf, pointOf, pointsOf } from '../arguments';
import type { MarkedScreen } from './markedScreen';
import type { MarkFunction } from './markFunction';
import type { Target } from './screenItems';

const arrowGap = 6;
const usualReach = 110;
const margins = { side: 8, top: 30 };
const shaftSteps = 12;
/** The shaft is checked only this far towards the target's centre. */
const checkedShare = 0.85;
const itemClearance = 4;

export const line: MarkFunction = (screen, x1, y1, x2, y2, options) => {
  const from = pointOf([x1, y1]);
  const to = pointOf([x2, y2]);
  return from && to && addSegment(screen, 'line', from, to, options);
};

export const path: MarkFunction = (screen, given, optionsArgument) => {
  const points = pointsOf(given, maximumPathPoints);
  // Entries that are no points are already gone, so a long list can still end up too short here.
  if (points.length < 2) return null;
  const options = optionsOf(optionsArgument);
  return screen.addMark({ kind: 'path', points, closed: Boolean(options.closed) }, options, extentOf(points));
};

/** Between two points, between two targets, or in from the side of one. */
export const arrow: MarkFunction = (screen, first, second, third, fourth, fifth) => {
  // Four numbers are tried first, as two points. In `arrow(5, 7, { ... })` the third argument is
  // no number, so `headPoint` is null and 5 and 7 are read as targets instead.
  const tailPoint = pointOf([first, second]);
  const headPoint = pointOf([third, fourth]);
  if (tailPoint && headPoint) return addSegment(screen, 'arrow', tailPoint, headPoint, fifth);

  const target = screen.items.targetRect(first);
  if (isTargetLike(second)) {
    const to = screen.items.targetRect(second);
    if (!target || !to) return null;
    // Each end aims at the other target's centre, so the shaft lies on the line between both
    // centres.
    return addSegment(
      screen,
      'arrow',
      edgeToward(target, [to.cx, to.cy]),
      edgeToward(to, [target.cx, target.cy]),
      third,
    );
  }
  if (!target) return null;
  // `second` is the options here, and its `length` sets the reach.
  const tail = clearestTail(screen, target, numberOr(optionsOf(second).length, usualReach));
  return addSegment(screen, 'arrow', tail, edgeToward(target, tail), second);
};

function isTargetLike(value: unknown): boolean {
  // This tells a second target from an options object: `{ length: 80 }` has no x and y, so it is
  // no target. A list counts only if it starts with a number.
  if (Array.isArray(value)) return isFiniteNumber(value[0]);
  return typeof value === 'string' || isFiniteNumber(value) || pointOf(value) !== null;
}

function addSegment(screen: MarkedScreen, kind: 'arrow' | 'line', from: PointPair, to: PointPair, options: unknown) {
  const mark = { kind, x1: from[0], y1: from[1], x2: to[0], y2: to[1] };
  return screen.addMark(mark, optionsOf(options), extentOf([from, to]));
}

function extentOf(points: PointPair[]): Box {
  const { x, y, width, height } = boundsOfPoints(points.map(pointFromPair));
  return { x, y, w: width, h: height };
}

/** Just outside where the ray from the target's centre towards the point leaves it. */
function edgeToward({ w, h, cx, cy }: Target, [x, y]: PointPair): PointPair {
  const dx = x - cx;
  const dy = y - cy;
  // With no size or no direction there is no edge to find, and the division by the distance below
  // could be by 0.
  if ((w === 0 && h === 0) || (dx === 0 && dy === 0)) return [cx, cy];
  // The share of the way to the point at which the ray meets the nearer border. For a target 100
  // by 40 centred on (50, 20) and a point at (250, 20) it is 50 / 200 = 0.25; the gap adds 6 /
  // 200, which puts the end at x 106, 6 past the right edge. The tiny divisor stands in for 0 on a
  // level or upright ray.
  const toBorder = Math.min(w / 2 / (Math.abs(dx) || 1e-9), h / 2 / (Math.abs(dy) || 1e-9));
  const share = toBorder + arrowGap / Math.hypot(dx, dy);
  return [cx + dx * share, cy + dy * share];
}

/** Of six directions, the one whose shaft crosses the least of what is on the screen. */
function clearestTail(screen: MarkedScreen, target: Target, reach: number): PointPair {
  const { left, right, top, bottom, cx, cy } = target;
  const tails: PointPair[] = [
    [right + reach, cy + 0.45 * reach],
    [right + reach, cy - 0.45 * reach],
    [left - reach, cy + 0.45 * reach],
    [left - reach, cy - 0.45 * reach],
    [cx + 0.4 * reach, bottom + 0.8 * reach],
    [cx - 0.4 * reach, top - 0.8 * reach],
  ];
  const { w, h } = screen.size;
  // The sort is stable, so among equal counts the earlier direction in the list wins, the right
  // side first.
  const [clearest] = tails
    .filter(([x, y]) => x > margins.side && x < w - margins.side && y > margins.top && y < h - margins.side)
    .map((tail) => ({ tail, count: crossings(tail, target, screen.items.all) }))
    .sort((first, second) => first.count - second.count);
  // Used when every tail falls outside the margins; this point is not tested against them.
  return clearest?.tail ?? [cx - reach, bottom + 70];
}

function crossings([tailX, tailY]: PointPair, target: Target, items: readonly Box[]): number {
  // Signed, so that the steps below run from the tail towards the centre whichever side the tail
  // is on.
  const dx = (target.cx - tailX) * checkedShare;
  const dy = (target.cy - tailY) * checkedShare;
  const top = Math.min(tailY, tailY + dy) - itemClearance;
  const bottom = Math.max(tailY, tailY + dy) + itemClearance;
  let count = 0;
  // The target's own entry is known by its position and skipped, or it would count against each
  // direction.
  for (const item of items) {
    // Ruling out the rows that the shaft never reaches saves most of the sampling.
    if (item.y > bottom || item.y + item.h < top || (item.x === target.x && item.y === target.y)) continue;
    // Samples are counted, not items: 13 points lie along the shaft, and an item that covers five
    // of them adds 5. A long run over one wide item therefore weighs more than clipping a small
    // one.
    for (let step = 0; step <= shaftSteps; step++) {
      const x = tailX + (dx * step) / shaftSteps - item.x;
      const y = tailY + (dy * step) / shaftSteps - item.y;
      if (x >= -itemClearance && x <= item.w + itemClearance && y >= -itemClearance && y <= item.h + itemClearance)
        count++;
    }
  }
  return count;
}
