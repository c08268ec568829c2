/*
 * Checks at runtime that conversions between the coordinate spaces scale and shift correctly, and
 * at compile time that their point types stay apart. One shared frame feeds the cases.
 */
import { describe, expect, expectTypeOf, it } from 'vitest';
import { rectCenter } from './rect';
import {
  type DisplayPoint,
  displayRectToScreenshot,
  type GlobalPoint,
  globalToScreenshot,
  type ScreenshotFrame,
  type ScreenshotPoint,
  screenshotRectToDisplay,
  screenshotToGlobal,
} from './spaces';

/**
 * The origin is off zero on both axes and the scales differ (1920 / 1280 = 1.5 across, 1200 / 600
 * = 2 down), so a dropped offset or a swapped axis changes the results.
 */
const leftDisplay: ScreenshotFrame = {
  displayBounds: { x: -1920, y: 100, width: 1920, height: 1200 },
  screenshotWidth: 1280,
  screenshotHeight: 600,
};

describe('coordinate spaces', () => {
  it('carries a point from a screenshot to the desktop and back', () => {
    // 640 * 1.5 - 1920 = -960, and 150 * 2 + 100 = 400.
    expect(screenshotToGlobal({ x: 640, y: 150 }, leftDisplay)).toEqual({ x: -960, y: 400 });
    expect(globalToScreenshot({ x: -960, y: 400 }, leftDisplay)).toEqual({ x: 640, y: 150 });
  });

  it('scales a rectangle along each axis on its own', () => {
    const onDisplay = screenshotRectToDisplay({ x: 10, y: 10, width: 100, height: 50 }, leftDisplay);
    expect(onDisplay).toEqual({ x: 15, y: 20, width: 150, height: 100 });
    expect(displayRectToScreenshot(onDisplay, leftDisplay)).toEqual({ x: 10, y: 10, width: 100, height: 50 });
  });

  it('does not compile a point of one space as another', () => {
    expectTypeOf<ScreenshotPoint>().not.toExtend<DisplayPoint>();
    expectTypeOf<DisplayPoint>().not.toExtend<GlobalPoint>();
    // The centre of a desktop rectangle must stay a desktop point.
    expectTypeOf(rectCenter(leftDisplay.displayBounds)).toExtend<GlobalPoint>();
    expectTypeOf(rectCenter(leftDisplay.displayBounds)).not.toExtend<DisplayPoint>();
  });
});
