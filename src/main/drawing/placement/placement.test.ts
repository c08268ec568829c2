/*
 * Checks the placement geometry on plain rectangles: the free area beside stages, the spot for a
 * new stage, and the shift that moves words off an obstacle.
 */
import { drawingScreen } from '@dev/testing/underTest/drawingStudio';
import { expect, it } from 'vitest';
import { freeRegionAvoidingStages } from './freeArea';
import { placeStage } from './placeStage';
import { stepAside } from './stepAside';

const rect = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });

// Stages are in display units and results in screenshot pixels, twice as large. The sliver is 60
// wide there, and a free side must exceed 60.
it.each([
  ['the earlier of two equal slabs', rect(150, 0, 200, 300), rect(0, 0, 300, 600)],
  ['a roomy slab before a longer strip', rect(100, 50, 400, 250), rect(0, 0, 200, 600)],
  ['all of it beside a stage that only touches', rect(500, 0, 100, 100), rect(0, 0, 1000, 600)],
  ['nothing for a sliver', rect(30, 0, 500, 300), null],
  ['nothing when all is covered', rect(0, 0, 500, 300), null],
])('offers as free area %s', (_name, stage, free) => {
  const screen = drawingScreen(500, 300, {
    screenshotWidth: 1000,
    screenshotHeight: 600,
    freeRegion: rect(0, 0, 1000, 600),
  });
  expect(freeRegionAvoidingStages(screen, [stage])).toEqual(free);
});

// The stage measures 613 by 432 throughout: 0.54 * 800 = 432, times 1.42. A free region must be at
// least 0.55 of that each way, so one 100 wide is passed over.
it.each([
  ['in the middle of an empty display', null, [], rect(194, 224, 613, 432)],
  ['in a free region that is large enough', rect(600, 34, 400, 300), [], rect(379, 34, 613, 432)],
  ['above the room for its questions', rect(600, 500, 400, 300), [], rect(379, 314, 613, 432)],
  ['not in one that is too small', rect(900, 34, 100, 300), [], rect(194, 224, 613, 432)],
  ['against the side that a card leaves free', null, [rect(650, 0, 350, 800)], rect(8, 224, 613, 432)],
])('places a stage %s', (_name, free, obstacles, expected) => {
  expect(placeStage(free, obstacles, { width: 1000, height: 800 })).toEqual(expected);
});

// The words span x 100 to 180 and end up 10 clear of the obstacle: with its edge at 150, they move
// by -40.
it.each([
  ['the shortest way', rect(150, 50, 600, 400), { x: -40, y: 0 }],
  ['a longer way when the shortest leaves the display', rect(90, 50, 600, 400), { x: 0, y: -88 }],
  ['from what is 5 away', rect(185, 50, 600, 400), { x: -5, y: 0 }],
  ['not from what is 6 away', rect(186, 50, 600, 400), null],
  ['not at all when there is no room', rect(0, 0, 900, 700), null],
])('steps words aside %s', (_name, obstacle, shift) => {
  expect(stepAside(rect(100, 100, 80, 28), [obstacle], { width: 900, height: 700 })).toEqual(shift);
});
