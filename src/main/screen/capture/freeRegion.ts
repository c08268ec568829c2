import { errorMessage } from '@common/errors';
import { inflateRect, type Rect } from '@common/geometry/rect';
import type { ScreenshotRect } from '@common/geometry/spaces';
import { type Bitmap, bitmapOf, lumaAt } from './bitmap';
import type { ScreenCapture } from './screenCapture';

const blockSize = 16;
const sampleStep = 2;
const samplesPerBlock = (blockSize / sampleStep) ** 2;
const flatThreshold = 7;
const minimumWidthBlocks = 12;
const minimumHeightBlocks = 7;
/** The menu bar or a title bar is flat, but no place to draw. */
const skippedTopBlocks = 2;
/** Width beyond this multiple of the height counts for less, so that a roomy area beats a long strip. */
const aspectWeight = 1.6;

const freeRegions = new WeakMap<ScreenCapture, ScreenshotRect | null>();

/** Never fails. The first call for a capture encodes and scans the picture, so is best made while the user still speaks. */
export function freeRegionOf(capture: ScreenCapture): ScreenshotRect | null {
  try {
    if (!freeRegions.has(capture)) freeRegions.set(capture, findFreeRegion(capture));
  } catch (error) {
    console.warn('⚠️ Could not look for empty space on screen:', errorMessage(error));
  }
  return freeRegions.get(capture) ?? null;
}

/** The largest area of unbroken colour, where a drawing hides nothing. */
function findFreeRegion(capture: ScreenCapture): ScreenshotRect | null {
  const bitmap = bitmapOf(capture);
  return bitmap && findFreeRegionInBitmap(bitmap);
}

export function findFreeRegionInBitmap(bitmap: Bitmap): ScreenshotRect | null {
  const blocks = largestFlatRectangle(
    (row, column) => row >= skippedTopBlocks && blockIsFlat(bitmap, column * blockSize, row * blockSize),
    Math.floor(bitmap.height / blockSize),
    Math.floor(bitmap.width / blockSize),
  );
  if (!blocks) return null;
  const { x, y, width, height } = inflateRect(blocks, -1);
  return { x: x * blockSize, y: y * blockSize, width: width * blockSize, height: height * blockSize };
}

function blockIsFlat(bitmap: Bitmap, startX: number, startY: number): boolean {
  let total = 0;
  let totalOfSquares = 0;
  for (let y = startY; y < startY + blockSize; y += sampleStep) {
    for (let x = startX; x < startX + blockSize; x += sampleStep) {
      const luma = lumaAt(bitmap, x, y);
      total += luma;
      totalOfSquares += luma * luma;
    }
  }
  const variance = totalOfSquares / samplesPerBlock - (total / samplesPerBlock) ** 2;
  return variance < flatThreshold ** 2;
}

function largestFlatRectangle(
  isFlat: (row: number, column: number) => boolean,
  rows: number,
  columns: number,
): Rect | null {
  let best: Rect | null = null;
  let flatRuns = new Array<number>(columns).fill(0);
  for (let row = 0; row < rows; row++) {
    flatRuns = flatRuns.map((run, column) => (isFlat(row, column) ? run + 1 : 0));
    for (const candidate of rectanglesEndingAt(row, flatRuns)) {
      const isLargeEnough = candidate.width >= minimumWidthBlocks && candidate.height >= minimumHeightBlocks;
      if (isLargeEnough && (!best || scoreOf(candidate) > scoreOf(best))) best = candidate;
    }
  }
  return best;
}

/** The rectangles under a histogram of flat runs, found with a stack of rising columns. */
function* rectanglesEndingAt(row: number, flatRuns: number[]): Generator<Rect> {
  const rising: { column: number; height: number }[] = [];
  for (const [column, height] of [...flatRuns, 0].entries()) {
    for (let top = rising.at(-1); top && top.height >= height; top = rising.at(-1)) {
      rising.pop();
      const left = (rising.at(-1)?.column ?? -1) + 1;
      yield { x: left, y: row - top.height + 1, width: column - left, height: top.height };
    }
    rising.push({ column, height });
  }
}

function scoreOf({ width, height }: Rect): number {
  return width * height * Math.min(width, aspectWeight * height);
}
