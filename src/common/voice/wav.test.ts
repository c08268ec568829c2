/*
 * Checks the WAV bytes against a fixed dump, and the level functions against hand-made samples.
 */
import { expect, test } from 'vitest';
import { peakLevelOfPCM16, rootMeanSquareOfPCM16 } from './pcm';
import { encodeWav } from './wav';

test('a WAV file has the standard header and clamped samples', () => {
  const wav = encodeWav(Float32Array.of(-2, -0.5, 0.5, 2), 16_000);
  expect(Buffer.from(wav).toString('hex')).toBe(
    '524946462c00000057415645666d74201000000001000100803e0000007d0000020010006461746108000000008000c0ff3fff7f',
  );
});

test('levels are read from a view at any offset, ignoring an odd last byte', () => {
  // The view starts at an odd offset and holds -16384, 16384 and a spare byte; both samples are
  // half of full scale.
  const chunk = Uint8Array.of(9, 0, 0xc0, 0, 0x40, 0x7f).subarray(1);
  expect(rootMeanSquareOfPCM16(chunk)).toBe(0.5);
  expect(peakLevelOfPCM16(chunk)).toBe(0.5);
  expect(rootMeanSquareOfPCM16(new Uint8Array())).toBe(0);
});
