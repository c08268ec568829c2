/*
 * Checks the rectangle helpers on two neighbours, one of them at negative coordinates.
 */
import { describe, expect, it } from 'vitest';
import { containsPoint, distanceToRect, intersectRects, unionOfRects } from './rect';

/**
 * Ends at x = 0, exactly where `right` begins.
 */
const left = { x: -100, y: 0, width: 100, height: 50 };
const right = { x: 0, y: 20, width: 40, height: 80 };

describe('rectangles', () => {
  it('share neither a point nor an area with a neighbour', () => {
    expect([left, right].map((rect) => containsPoint(rect, { x: 0, y: 30 }))).toEqual([false, true]);
    expect(intersectRects(left, right)).toBeNull();
  });

  it('intersect, unite and measure a distance across the origin', () => {
    expect(intersectRects(left, { ...right, x: -10 })).toEqual({ x: -10, y: 20, width: 10, height: 30 });
    expect(unionOfRects([left, right])).toEqual({ x: -100, y: 0, width: 140, height: 100 });
    // The nearest point is the corner (0, 50), 3 across and 4 down, hence 5.
    expect(distanceToRect({ x: 3, y: 54 }, left)).toBe(5);
  });
});
