import type { Point } from '@common/geometry/point';
import type { Rect, Size } from '@common/geometry/rect';

/** Electron refuses a fraction where it wants a whole number, and so it does the -0 that rounding can give. */
export const whole = (value: number) => Math.round(value) + 0;

export const wholePoint = ({ x, y }: Point) => ({ x: whole(x), y: whole(y) });

export const wholeSize = ({ width, height }: Size) => ({ width: whole(width), height: whole(height) });

export const wholeRect = (rect: Rect) => ({ ...wholePoint(rect), ...wholeSize(rect) });
