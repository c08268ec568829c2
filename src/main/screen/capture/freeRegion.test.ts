/*
 * Checks the search for empty space and the light-or-dark reading on small synthetic bitmaps, then
 * on whole captures that have to be decoded first. The bitmap cases build their pixels from a
 * shade function, so every expected number can be worked out by hand. The last test goes through
 * the caches instead and counts decodes.
 */
import { containsPoint, type Rect } from '@common/geometry/rect';
import { fakeCapture } from '@dev/testing/fakes/fakeCapture';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { plainImage } from '@dev/testing/fakes/fakeImages';
import { expect, it, vi } from 'vitest';
import type { Bitmap } from './bitmap';
import { findFreeRegionInBitmap, freeRegionOf } from './freeRegion';
import { toneOfBitmapRegion, toneOfRegion } from './tone';

const rect = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });

/**
 * All four bytes of a pixel get the same value, so it is a grey of that shade and the order of the
 * channels makes no difference.
 */
function bitmap(width: number, height: number, shadeAt: (x: number, y: number) => number): Bitmap {
  const pixels = new Uint8Array(width * height * 4);
  for (let index = 0; index < width * height; index++) {
    pixels.fill(shadeAt(index % width, Math.floor(index / width)), index * 4, index * 4 + 4);
  }
  return { pixels, width, height };
}

// Blocks are 16 pixels, the top two rows are skipped and one block is trimmed from each side. At
// 192x144 that leaves 12x7 blocks, just the minimum, trimmed to 10x5 or 160x80; at 143 only six
// rows remain. In the last case the strip scores 80 * 7 * 11.2 = 6272 and the roomy area 22 * 20 *
// 22 = 9680.
it.each<[string, number, number, Rect[], Rect | null]>([
  ['a blank screen', 1280, 720, [rect(0, 0, 1280, 720)], rect(16, 48, 1248, 656)],
  ['the smallest blank screen', 192, 144, [rect(0, 0, 192, 144)], rect(16, 48, 160, 80)],
  ['one that is a pixel too low', 192, 143, [rect(0, 0, 192, 143)], null],
  ['a screen full of text', 640, 360, [], null],
  [
    'a long strip and a smaller, roomy area',
    1280,
    720,
    [rect(0, 32, 1280, 112), rect(320, 320, 352, 320)],
    rect(336, 336, 320, 288),
  ],
])('finds the free region of %s', (_, width, height, blanks, expected) => {
  const isBlank = (x: number, y: number) => blanks.some((blank) => containsPoint(blank, { x, y }));
  // Outside the blanks, stripes two pixels wide alternate between white and black. Sampling at
  // every second pixel hits both, so no such block passes as flat.
  expect(findFreeRegionInBitmap(bitmap(width, height, (x, y) => (isBlank(x, y) || x % 4 < 2 ? 255 : 0)))).toEqual(
    expected,
  );
});

// Shades 151 and 150 lie on either side of the limit. The regions stick out to the left, stick out
// to the right, have no size, and miss the picture altogether.
it.each([
  [rect(-20, 0, 50, 40), 'light'],
  [rect(50, 0, 500, 40), 'dark'],
  [rect(10, 10, 0, 0), 'light'],
  [rect(-50, 0, 20, 20), 'dark'],
])('tells the tone of %j', (region, tone) => {
  expect(
    toneOfBitmapRegion(
      bitmap(100, 40, (x) => (x < 50 ? 151 : 150)),
      region,
    ),
  ).toBe(tone);
});

it('decodes each capture once, also one that does not decode', () => {
  const decode = vi.spyOn(installFakeDesktop().images, 'fromBuffer');
  const white = fakeCapture({ imageData: plainImage({ width: 192, height: 144 }).toJPEG(80) });
  const broken = fakeCapture();
  expect([freeRegionOf(white), freeRegionOf(broken)]).toEqual([rect(16, 48, 160, 80), null]);
  expect([white, broken].map((capture) => toneOfRegion(capture, rect(0, 0, 9, 9)))).toEqual(['light', 'dark']);
  // Four lookups on two captures make two decodes: both features share one bitmap, and a failed
  // decode is remembered too.
  expect(decode).toHaveBeenCalledTimes(2);
});
