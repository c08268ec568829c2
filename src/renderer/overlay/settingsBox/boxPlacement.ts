/*
 * Chooses the size and place of the settings box from the orb's position and the display's work
 * area. The size comes first, because both the remembered place and the places beside the orb are
 * tested with it. The axis is then taken from the final rectangle, so it matches the box even
 * after clamping.
 */
import { distance, type Point, roundPoint, translate } from '@common/geometry/point';
import { inflateRect, rectAround, rectCenter, roundRect, type Size, shiftInto } from '@common/geometry/rect';
import type { DisplayPoint, DisplayRect } from '@common/geometry/spaces';
import { settingsBoxDesignSize } from './boxMetrics';

const orbToBoxGap = 52;
const screenMargin = 16;

export interface SettingsBoxPlan {
  boxRect: DisplayRect;
  /** The unit vector from the orb to the box's centre. */
  axis: Point;
  /** Of the design size; at most 1. */
  scale: number;
}

/** Where it stood before, if it fits there; otherwise beside the orb, or in the middle when no side has room. */
export function planSettingsBox(
  orb: DisplayPoint,
  workArea: DisplayRect,
  rememberedOffset: Point | null,
): SettingsBoxPlan {
  const { scale, ...size } = settingsBoxSizeFor(workArea);
  // The offset runs from the orb to the box's top left corner, so a remembered place moves with
  // the orb. One that no longer fits is dropped, not shifted.
  const remembered = rememberedOffset && {
    ...roundPoint(translate(orb, rememberedOffset.x, rememberedOffset.y)),
    ...size,
  };
  const boxRect = remembered && isInsideWorkArea(remembered, workArea) ? remembered : placeBeside(orb, size, workArea);
  return { boxRect, axis: axisToward(boxRect, orb), scale };
}

function settingsBoxSizeFor(workArea: DisplayRect): Size & { scale: number } {
  const room = inflateRect(workArea, -screenMargin);
  const { width, height } = settingsBoxDesignSize;
  // One factor for both directions keeps the proportions: a room of 992 by 568 gives min(1, 1.078,
  // 0.916).
  const scale = Math.min(1, room.width / width, room.height / height);
  return { width: Math.round(width * scale), height: Math.round(height * scale), scale };
}

function placeBeside(orb: DisplayPoint, size: Size, workArea: DisplayRect): DisplayRect {
  // Clamped before the sides are tried, so that a side fails only for want of room in its own
  // direction.
  const level = clampBoxIntoWorkArea(rectAround(orb, size), workArea);
  const left = { ...level, x: orb.x - orbToBoxGap - size.width };
  const below = { ...level, y: orb.y + orbToBoxGap };
  const above = { ...level, y: orb.y - orbToBoxGap - size.height };
  const right = { ...level, x: orb.x + orbToBoxGap };
  // The order is the preference: the first side that fits wins.
  const side = [left, below, above, right].find((rect) => isInsideWorkArea(rect, workArea));
  return clampBoxIntoWorkArea(side ?? rectAround(rectCenter(workArea), size), workArea);
}

function isInsideWorkArea(rect: DisplayRect, workArea: DisplayRect): boolean {
  const room = inflateRect(workArea, -screenMargin);
  const fitsAcross = rect.x >= room.x && rect.x + rect.width <= room.x + room.width;
  return fitsAcross && rect.y >= room.y && rect.y + rect.height <= room.y + room.height;
}

export function clampBoxIntoWorkArea(rect: DisplayRect, workArea: DisplayRect): DisplayRect {
  return roundRect(shiftInto(rect, inflateRect(workArea, -screenMargin)));
}

export function axisToward(boxRect: DisplayRect, orb: DisplayPoint): Point {
  const center = rectCenter(boxRect);
  const length = distance(orb, center);
  // An orb within a point of the centre gives no usable direction and would risk dividing by zero,
  // so left stands in.
  return length > 1 ? { x: (center.x - orb.x) / length, y: (center.y - orb.y) / length } : { x: -1, y: 0 };
}
