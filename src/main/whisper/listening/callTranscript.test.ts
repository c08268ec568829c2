/*
 * Checks the transcript's rules on small made-up calls: which pieces merge, which are echoes, what
 * counts as noise, and how length is limited. `transcriptOf` feeds the pieces in the listener's
 * order, `dropEcho` before `add`, so the cases cover both methods together. The last test passes a
 * long transcript on to `formatCallBlock`.
 */
import type { CallSource } from '@common/voice/audioProtocol';
import { idleCallListeningState } from '@common/whisper/callListening';
import { expect, test } from 'vitest';
import { formatCallBlock } from './callBlock';
import { CallTranscript, isNoise } from './callTranscript';

/**
 * Seconds become milliseconds in `transcriptOf`: a gap of 2 is 2000, under the 2500 that merges,
 * and a gap of 3 is over it.
 */
type Piece = [seconds: number, speaker: CallSource, text: string];

function transcriptOf(pieces: Piece[]): CallTranscript {
  const transcript = new CallTranscript();
  for (const [seconds, speaker, text] of pieces) {
    const piece = { speaker, text, at: seconds * 1000 };
    if (!transcript.dropEcho(piece)) transcript.add(piece);
  }
  return transcript;
}

const said = 'Can you start on Monday?';
/**
 * All four of its words are among the five of `said`, a similarity of 4 / 4 against the 0.6
 * needed. Nine seconds apart, the two fall outside the eight-second window.
 */
const echoed = 'can you start monday';

// biome-ignore format: one case a line
test.each<[string, Piece[], string[]]>([
  ['close pieces make one line', [[0, 'them', 'Well,'], [2, 'them', 'yes.']], ['them: Well, yes.']],
  ['a longer gap starts a new one', [[0, 'them', 'Well,'], [3, 'them', 'yes.']], ['them: Well,', 'them: yes.']],
  ['an echo after the original is dropped', [[0, 'them', said], [1, 'you', echoed]], [`them: ${said}`]],
  ['an echo before the original is replaced', [[0, 'you', echoed], [1, 'them', said]], [`them: ${said}`]],
  ['the same words much later are no echo', [[0, 'them', said], [9, 'you', echoed]], [`them: ${said}`, `you: ${echoed}`]],
  ['two words are never an echo', [[0, 'them', 'thank you'], [1, 'you', 'thank you']], ['them: thank you', 'you: thank you']],
])('%s', (_name, pieces, lines) => {
  expect(transcriptOf(pieces).segments.map(({ speaker, text }) => `${speaker}: ${text}`)).toEqual(lines);
});

test.each<[CallSource, string, boolean]>([
  ['you', 'um.', true],
  ['you', 'I do, I', false],
  ['you', 'да, да', false],
  ['them', 'ok', false],
  ['them', '1, 2…', true],
])('from %s, "%s" is noise: %s', (speaker, text, expected) => {
  expect(isNoise(speaker, text)).toBe(expected);
});

test('a long call keeps its last 600 lines, and the brain gets the newest that fit', () => {
  const { segments } = transcriptOf(Array.from({ length: 601 }, (_, index) => [index * 3, 'them', `line ${index}`]));
  expect([segments.length, segments[0]?.text]).toEqual([600, 'line 1']);

  const state = { ...idleCallListeningState, startedAt: 0, interim: { you: 'well', them: 'and so' } };
  const block = formatCallBlock(state, segments);
  expect(block).toMatch(/only the user's side.*earlier lines were left out:\n/);
  expect(block).toMatch(/line 600\n\[now, still talking\] them: and so\n\[now, still talking\] you: well\n<\/call>$/);
  // Up to 3500 characters of lines, with the header and the two unfinished lines on top.
  expect(block.length).toBeLessThan(4000);

  // Longer than the whole budget, yet kept uncut because it is the newest line.
  const speech = 'x'.repeat(5000);
  expect(formatCallBlock(state, [{ speaker: 'them', text: speech, at: 0 }])).toContain(speech);
  expect(formatCallBlock({ ...idleCallListeningState, startedAt: 0 }, [])).toContain('last:\n(nothing said yet)\n');
});
