/*
 * Feeds frames 50 ms apart to the tracker and compares the spans. Gaps decide the last two cases:
 * 8 silent frames keep a span open, 12 split it.
 */
import { expect, test } from 'vitest';
import { SpeechSpanTracker } from './speechSpanTracker';

/** One character a frame: "#" is speech. */
test.each([
  ['speech', `....${'#'.repeat(60)}${'.'.repeat(20)}`, [[0.2, 3.2]]],
  ['clicks', '..##.##.##.##.##.##..', []],
  ['a span that is too short', '..####..', []],
  ['a breath', '########........########', [[0, 1.2]]],
  [
    'a pause',
    '########............########',
    [
      [0, 0.4],
      [1, 1.4],
    ],
  ],
])('the spans of %s', (_, frames, spans) => {
  const tracker = new SpeechSpanTracker();
  // 0.1 lies far above the threshold, 0.001 below its minimum of 0.004.
  for (const [index, frame] of [...frames].entries()) tracker.pushFrame(frame === '#' ? 0.1 : 0.001, index * 0.05);
  tracker.closeOpenSpan();
  expect(tracker.takeSpans()).toEqual(spans);
  expect(tracker.takeSpans()).toEqual([]);
});
