import type { Box } from '../protocol';

/** A rectangle under every name that a program might reach for. */
export interface RectRecord extends Box {
  width: number;
  height: number;
  cx: number;
  cy: number;
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** Not yet frozen, so that a handle can add its own fields. */
export function rectRecord(x: number, y: number, w: number, h: number): RectRecord {
  return {
    x,
    y,
    w,
    h,
    width: w,
    height: h,
    cx: x + w / 2,
    cy: y + h / 2,
    left: x,
    top: y,
    right: x + w,
    bottom: y + h,
  };
}
