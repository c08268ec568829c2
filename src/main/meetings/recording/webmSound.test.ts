/*
 * Checks how much sound is found in live WebM samples that are cut short or partly zeroed.
 */
import { liveWebm, webmBlockBytes } from '@dev/testing/samples/liveWebm';
import { expect, it } from 'vitest';
import { measureWholeSound } from './webmSound';

it('finds the last whole block wherever the file is cut, in the head of a cluster too', () => {
  // The samples differ by the last 0.1 s, so each cut between their two lengths must fall back to
  // 59.9 s.
  const [before, webm] = [liveWebm(59.9), liveWebm(60)];
  expect(measureWholeSound(webm)).toEqual({ byteLength: webm.length, durationSeconds: 60 });
  for (let length = before.length; length < webm.length; length++) {
    expect(measureWholeSound(webm.subarray(0, length))).toEqual({ byteLength: before.length, durationSeconds: 59.9 });
  }
});

it('reads on after a hole, and leaves out the zeros that a power cut puts at the end', () => {
  // The duration is the last block's time, not a sum, so the hole takes nothing off the 70 s.
  const webm = liveWebm(70).fill(0, 10 * webmBlockBytes, 20 * webmBlockBytes);
  const measured = measureWholeSound(Buffer.concat([webm, Buffer.alloc(4096)]));
  expect(measured).toEqual({ byteLength: webm.length, durationSeconds: 70 });
});
