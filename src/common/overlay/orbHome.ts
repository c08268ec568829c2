/*
 * Picks the orb's resting place on a display: where it was dropped, kept clear of the edges, or
 * else a default spot.
 */
import { clampPointToRect, inflateRect, type Size } from '../geometry/rect';
import type { DisplayPoint } from '../geometry/spaces';

const homeEdgeInset = 24;

/** Near the right edge, two thirds of the way down. */
function homePositionFor({ width, height }: Size): DisplayPoint {
  return { x: width - 46, y: Math.round(height * 0.66) };
}

export function keepClearOfEdges(point: DisplayPoint, { width, height }: Size): DisplayPoint {
  // The negative amount shrinks the display's rectangle: 1000 by 800 leaves x from 24 to 976 and y
  // from 24 to 776.
  return clampPointToRect(point, inflateRect({ x: 0, y: 0, width, height }, -homeEdgeInset));
}

export function homePositionOnDisplay(
  orbHomeByDisplay: Readonly<Record<string, DisplayPoint>>,
  displayKey: string,
  displaySize: Size,
): DisplayPoint {
  const dropped = orbHomeByDisplay[displayKey];
  return dropped ? keepClearOfEdges(dropped, displaySize) : homePositionFor(displaySize);
}
