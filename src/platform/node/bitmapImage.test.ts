/*
 * Checks the pixel arithmetic on a small red and blue picture, and that bad bytes and missing
 * files alike give null.
 */
import { expect, test } from 'vitest';
import { BitmapImage, bitmapImages } from './bitmapImage';

const red = [200, 0, 0, 255];
const blue = [0, 0, 100, 255];
const image = new BitmapImage(3, 2, Buffer.from([red, red, blue, red, blue, blue].flat()));

test('a crop survives PNG and comes out blue first', () => {
  const cropped = bitmapImages.fromBuffer(image.crop({ x: 0, y: 1, width: 2, height: 1 }).toPNG());
  expect([...(cropped?.toBitmap() ?? [])]).toEqual([0, 0, 200, 255, 100, 0, 0, 255]);
});

test('shrinking weighs each old pixel by how much of it is covered', () => {
  // Each new pixel spans 1.5 old columns and 2 old rows. On the left, red is 200 × (2/3 + 1/3 +
  // 2/3) / 2 = 166.7, so 167.
  expect([...image.resize({ width: 2, height: 1 }).toBitmap()]).toEqual([17, 0, 167, 255, 83, 0, 33, 255]);
});

test('JPEG is read back, and what is no picture is null', () => {
  expect(bitmapImages.fromBuffer(image.toJPEG(80))).toMatchObject({ width: 3, height: 2 });
  expect(bitmapImages.fromBuffer(Buffer.from('text'))).toBeNull();
  expect(bitmapImages.fromFile('missing.png')).toBeNull();
});
