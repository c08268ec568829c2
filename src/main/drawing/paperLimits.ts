import type { PointPair } from '@common/drawing/screenMark';
import { listOf } from '@common/json';
import { clamp, isFiniteNumber } from '@common/numbers';

// What the runtime promises a program, and the director enforces, about cards.

export const maximumPaperLengths = {
  title: 70,
  subtitle: 90,
  header: 40,
  nodeLabel: 60,
  label: 40,
  icon: 20,
  tokenIcon: 16,
  text: 400,
  listEntry: 80,
  math: 120,
};
export const maximumListEntries = 12;
export const maximumShapePoints = 300;
export const tokenCounts = { usual: 3, least: 1, most: 8 };
export const fontSizeRange = [10, 80] as const;
export const textWidthRange = [80, 2400] as const;

const coordinateRange = [-2000, 5000] as const;

/** Sketching a line or hatching a shape of any size at all would hang the overlay. */
export function cardCoordinate(value: number): number {
  return clamp(value, ...coordinateRange);
}

export function cardPoint([x, y]: PointPair): PointPair {
  return [cardCoordinate(x), cardCoordinate(y)];
}

/** A card's width and height in its own units. */
export function cardSizeOf(size: unknown): PointPair {
  const [width, height] = listOf(size);
  return [
    isFiniteNumber(width) ? clamp(width, 300, 2400) : 1000,
    isFiniteNumber(height) ? clamp(height, 200, 1600) : 600,
  ];
}
