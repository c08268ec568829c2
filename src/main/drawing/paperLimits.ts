import type { PointPair } from '@common/drawing/screenMark';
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

/** A card's width and height in its own units. */
export function cardSizeOf(size: unknown): PointPair {
  const [width, height]: unknown[] = Array.isArray(size) ? size : [];
  return [
    isFiniteNumber(width) ? clamp(width, 300, 2400) : 1000,
    isFiniteNumber(height) ? clamp(height, 200, 1600) : 600,
  ];
}
