/*
 * Checks with worked numbers when a line is due, when a cue fires within it and which wording is
 * chosen.
 */
import { expect, it } from 'vitest';
import { chooseWording, cueDelayMs, lineDueAt } from './lineTiming';

// With the last tour line ended at 10_000, activity up to 10_150 still counts as chained. A fish
// line's beat would be 750 - 800 = -50, so the 120 ms floor applies.
it.each([
  { source: 'clip', lastActivityAt: 10_100, dueAt: 10_750 },
  { source: 'kokoro', lastActivityAt: 10_000, dueAt: 10_450 },
  { source: 'fish', lastActivityAt: 10_000, dueAt: 10_120 },
  { source: 'clip', lastActivityAt: 10_200, dueAt: 11_500 },
] as const)('has a $source line due at $dueAt', ({ source, lastActivityAt, dueAt }) => {
  const line = { text: '', chainBeatMs: 750, minQuietMs: 1300 };
  expect(lineDueAt(line, source, { lastActivityAt, lastTourLineEndedAt: 10_000 })).toBe(dueAt);
});

// "click me" starts at character 4, and 4 / 13 s rounds to 308 ms. Voice cues are stripped before
// counting.
it.each([
  ['now click me. yes, the orb.', 'Click me', 308],
  ['[playful] i can also show you things, right on your screen. like this.', 'like this', 3846],
  ['now click me.', 'not said', 0],
])('times a cue in "%s"', (text, at, delayMs) => {
  expect(cueDelayMs({ action: 'pulse', at }, text)).toBe(delayMs);
});

it.each([
  ['That’s the inbox.', 'and so'],
  ['that is the inbox.', "[pleased] that's it"],
  ['', "[pleased] that's it"],
])('chooses a wording after "%s"', (lastSaid, wording) => {
  expect(chooseWording({ text: "[pleased] that's it", alternatives: ['and so'] }, lastSaid)).toBe(wording);
});
