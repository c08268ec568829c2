/*
 * Drives the pacer with fake timers and records each caption it emits, so that pace, unlocking and
 * cues can be checked to the millisecond. The expected times follow from 14.5 English characters a
 * second and from the first word, which shows as soon as its sentence starts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CaptionPacer, trimCaption } from './captionPacer';

let captions: string[];
let pacer: CaptionPacer;

beforeEach(() => {
  vi.useFakeTimers();
  captions = [];
  pacer = new CaptionPacer((caption) => captions.push(caption));
});
afterEach(() => vi.useRealTimers());

test('words show only once their sentence sounds', () => {
  pacer.setFullText('hello there. how are you?');
  vi.advanceTimersByTime(5000);
  // The pacer is ticking all this time, but no text is unlocked before an utterance starts.
  expect(captions).toEqual([]);
  pacer.utteranceStarted(12);
  expect(captions).toEqual(['hello']);
  vi.advanceTimersByTime(5000);
  expect(captions).toEqual(['hello', 'hello there.']);
  pacer.utteranceStarted(12);
  expect(pacer.visibleText).toBe('hello there. how');
});

test('a live reply is paced without a limit, and a cue fires a little ahead of its words', () => {
  const fire = vi.fn();
  pacer.setFullText('word '.repeat(20));
  pacer.scheduleCue(40, fire);
  const startedAt = Date.now();
  pacer.utteranceStarted(null, 7000);
  // The cue is due 6 characters early, at 34. The first word shows 5 at once, and the other 29
  // take 2 seconds at 14.5 a second, so it fires between these two checks.
  vi.advanceTimersByTime(1950);
  expect(fire).not.toHaveBeenCalled();
  vi.advanceTimersByTime(100);
  expect(fire).toHaveBeenCalledExactlyOnceWith({ durationMs: 7000, startedAt });
});

test('Chinese is revealed character by character at a third of the pace, and its cues keep step', () => {
  const sentence = `${'字'.repeat(19)}。`;
  const fire = vi.fn();
  pacer.setFullText(sentence.repeat(2));
  pacer.scheduleCue(20, fire);
  pacer.utteranceStarted(20);
  // Two characters show at once, and 2.1 seconds add 2.1 × 14.5 / 3, about 10.15, which makes 12
  // whole ones.
  vi.advanceTimersByTime(2100);
  expect(pacer.visibleText).toBe('字'.repeat(12));
  vi.advanceTimersByTime(900);
  expect(fire).not.toHaveBeenCalled();
  vi.advanceTimersByTime(9000);
  // The second sentence stays hidden however long the wait, since only the first 20 characters are
  // unlocked.
  expect([pacer.visibleText, fire.mock.calls.length]).toEqual([sentence, 1]);
});

test('the end shows everything and fires what waits, a reset does not, and an aside is paced again', () => {
  const [dropped, waiting] = [vi.fn(), vi.fn()];
  pacer.scheduleCue(10, dropped);
  pacer.reset();
  pacer.setFullText('all of this at once.');
  pacer.scheduleCue(500, waiting);
  pacer.speechEnded();
  expect(captions).toEqual(['all of this at once.']);
  expect([dropped.mock.calls.length, waiting.mock.calls.length, vi.getTimerCount()]).toEqual([0, 1, 0]);

  pacer.setFullText('all of this at once. and more.');
  pacer.utteranceStarted(9);
  // The text had ended at 20, and the joining space at 21 does not count as a word, so the first
  // reveal runs to the end of "and".
  expect(pacer.visibleText).toBe('all of this at once. and');
  vi.advanceTimersByTime(1000);
  expect(pacer.visibleText).toBe('all of this at once. and more.');
});

test('a long caption keeps its last whole words', () => {
  // The last 170 of 203 characters begin inside a word, so its remaining 7 characters, space
  // included, are cut.
  expect(trimCaption(`${'abcdefg '.repeat(25)}end`)).toBe(`…${'abcdefg '.repeat(20)}end`);
  expect(trimCaption(`${'字'.repeat(200)} 好`)).toHaveLength(170);
  expect(trimCaption('short')).toBe('short');
});
