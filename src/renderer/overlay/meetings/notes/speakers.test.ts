/*
 * Checks which speaker labels count as generic and how transcript segments are sorted and merged.
 */
import { expect, it } from 'vitest';
import { isGenericSpeakerLabel, mergeTranscript } from './speakers';

it('tells the cloud’s own labels from names', () => {
  // The last two guard the edges of the pattern: "S" lacks a digit, and "Speaker of the House"
  // merely begins like a generic label.
  const labels = [' Speaker 2', 'speaker3', 'S1', 'UNKNOWN', 'Sam', 'S', 'Speaker of the House'];
  expect(labels.filter((label) => !isGenericSpeakerLabel(label))).toEqual(['Sam', 'S', 'Speaker of the House']);
});

it('sorts the segments and joins those of one voice in a row, leaving the cached ones as they are', () => {
  // Freezing makes any write to an input segment throw, which proves that the merge works on
  // copies.
  const said = (speakerId: string, startSeconds: number, text: string) =>
    Object.freeze({ speakerId, startSeconds, text });
  // By time the voices run a, a, b, a. The first two join as "one two" from second 0, and the last
  // stays separate because b spoke in between.
  const segments = [said('a', 9, 'four'), said('a', 2, ' two '), said('b', 5, 'three'), said('a', 0, 'one')];
  expect(mergeTranscript(segments)).toEqual([said('a', 0, 'one two'), said('b', 5, 'three'), said('a', 9, 'four')]);
});
