/*
 * Checks the plain functions behind the whisper views, with no rendering: the markup parser, the
 * heading over a reply, and the placing of the panel. Each test passes in literal values and
 * compares the full result.
 */
import { expect, test } from 'vitest';
import { replyHeading } from './panel/live/replyHeading';
import { clampIntoBounds, defaultPosition } from './panel/panelPosition';
import { parseWhisperBlocks, splitBoldRuns } from './parts/whisperMarkup';

/**
 * Short builders for the expected blocks, so that the table below reads as input beside outcome.
 */
const paragraph = (text: string) => ({ kind: 'paragraph', text });
const list = (...items: string[]) => ({ kind: 'list', items });
const code = (language: string | null, ...lines: string[]) => ({ kind: 'code', language, lines });

// The second case shows that blank lines don't split a list while the paragraph "so" does. In the
// third, "``` two words" stays code because a fence takes one word at most, and "```js" closes the
// block although it names a language.
test.each([
  ['**Yes** I can\n-no space', [paragraph('**Yes** I can'), paragraph('-no space')]],
  ['* one\n\n  • two\nso\n- three', [list('one', 'two'), paragraph('so'), list('three')]],
  ['```python\n  a \n\n``` two words\n```js\nafter', [code('python', '  a ', '', '``` two words'), paragraph('after')]],
  ['```\nstill strea', [code(null, 'still strea')]],
  ['', []],
])('reads %j', (text, blocks) => {
  expect(parseWhisperBlocks(text)).toEqual(blocks);
});

test('only whole runs turn bold', () => {
  // Bold pieces are put in angle brackets to make them visible. The run " b " keeps its inner
  // spaces, and "****" stays as it is because a run needs at least one character between its
  // marks.
  const marked = splitBoldRuns('a ** b ** c ****').map(({ text, isBold }) => (isBold ? `<${text}>` : text));
  expect(marked.join('')).toBe('a < b > c ****');
});

test('a whisper repeats its question only once that has left the live line', () => {
  const reply = { about: 'Why now?', nudge: 'answer', prompt: 'answer it.' } as const;
  // Builds a transcript of one line from the other side. "why, now" still counts as "Why now?", so
  // case and punctuation must not matter in the match.
  const theirLine = (text: string) => [{ speaker: 'them', text, at: 0 } as const];
  expect(replyHeading(reply, theirLine('why, now'))).toBeNull();
  expect(replyHeading(reply, theirLine('Go on.'))).toEqual({ label: 'Question', text: 'Why now?' });
  expect(replyHeading({ ...reply, about: null, nudge: null }, [])).toEqual({ label: 'You asked', text: 'answer it.' });
});

test('the panel stays in the work area, and keeps its handle there when it is too tall', () => {
  // The area runs from y 24 to 900. A panel 500 high is centred at 24 + (876 - 500) / 2 = 212, and
  // its lowest place is 900 - 16 - 500 = 384. One 1000 high can't fit, so its top goes to 24 + 16
  // = 40 and the overflow is at the bottom.
  const workArea = { x: 0, y: 24, width: 1440, height: 876 };
  expect(clampIntoBounds(defaultPosition(500, workArea), 500, workArea)).toEqual({ x: 944, y: 212 });
  expect(clampIntoBounds({ x: 3000, y: 3000 }, 500, workArea)).toEqual({ x: 944, y: 384 });
  expect(clampIntoBounds({ x: -5, y: 300 }, 1000, workArea)).toEqual({ x: 16, y: 40 });
});
