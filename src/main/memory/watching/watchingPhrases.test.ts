/*
 * Pins down in two tables which utterances begin, end or cancel a demonstration and which are mere
 * narration. The near misses matter as much as the hits: "watch meetings" and "watch mélanie" open
 * like "watch me" but must not start a recording.
 */
import { expect, it } from 'vitest';
import { cancelWatchingPattern, matchWatchRequest, stopWatchingPattern } from './watchingPhrases';

it.each([
  ['Watch this.', { title: null, firstNarration: null }],
  [
    'okay pavu, let me show you how i do this: this is how i file expenses.',
    { title: 'file expenses', firstNarration: null },
  ],
  ["I'll show you, I call it the morning round!", { title: 'the morning round', firstNarration: null }],
  ['watch this, first i open the dashboard', { title: null, firstNarration: 'first i open the dashboard' }],
  ['watch meetings', null],
  ['watch mélanie', null],
  ['let me show your work', null],
  ['can you watch this', null],
])('reads "%s" as a request to watch, or not', (text, request) => {
  expect(matchWatchRequest(text)).toEqual(request);
});

it.each([
  ["That's it!", 'stop'],
  ['pavu, all done.', 'stop'],
  ['ok pavu end of the demonstration', 'stop'],
  ['never mind', 'cancel'],
  ["Don't save it.", 'cancel'],
  ["that's it for today", 'narration'],
  ['now i click cancel', 'narration'],
])('hears "%s" as %s', (text, meaning) => {
  // Both patterns are tried on each phrase, so one that matched both would fail, and narration has
  // to match neither.
  expect({ stop: stopWatchingPattern.test(text), cancel: cancelWatchingPattern.test(text) }).toEqual({
    stop: meaning === 'stop',
    cancel: meaning === 'cancel',
  });
});
