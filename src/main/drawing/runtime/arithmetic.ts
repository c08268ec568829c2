/*
 * Number helpers for drawing programs, which read unusable arguments as defaults instead of
 * throwing.
 */
import type { PointPair } from '@common/drawing/screenMark';
import { lerp as mix } from '@common/numbers';
import { numberOr, pointOf } from './arguments';

const maximumRangeLength = 2000;

/** `range(5)` is 0 to 4, `range(2, 5)` is 2 to 4, `range(5, 0, -1)` is 5 down to 1. */
export function range(count: unknown, end: unknown, step: unknown): number[] {
  // With no usable `end`, the first argument is the limit and counting starts at 0.
  const limit = numberOr(end, null);
  const from = limit === null ? 0 : numberOr(count, 0);
  const to = limit ?? numberOr(count, 0);
  // A step of 0 would never reach the limit, so it becomes 1.
  const stride = numberOr(step, 0) || 1;
  const values: number[] = [];
  // The product is positive while `value` is short of `to` in the stride's direction, so one test
  // serves both ways: `range(5, 0, -1)` stops at 0, where it is 0.
  for (let value = from; (to - value) * stride > 0 && values.length < maximumRangeLength; value += stride) {
    values.push(value);
  }
  return values;
}

export function lerp(from: unknown, to: unknown, share: unknown): number {
  return mix(numberOr(from, 0), numberOr(to, 0), numberOr(share, 0));
}

export function rad(degrees: unknown): number {
  return (numberOr(degrees, 0) * Math.PI) / 180;
}

export function deg(radians: unknown): number {
  return (numberOr(radians, 0) * 180) / Math.PI;
}

/** 0 degrees is to the right and 90 is up the screen. */
export function polar(radius: unknown, degrees: unknown, center: unknown): PointPair {
  const [x, y] = pointOf(center) ?? [0, 0];
  const distance = numberOr(radius, 0);
  const angle = rad(degrees);
  // Screen y grows downwards, hence the minus.
  return [x + Math.cos(angle) * distance, y - Math.sin(angle) * distance];
}

export function times<Value>(count: number, make: (index: number) => Value): Value[] {
  return Array.from({ length: count }, (_, index) => make(index));
}
