/*
 * Checks which transcripts count as a pacing command and where the slower pace puts its ellipses.
 */
import { expect, test } from 'vitest';
import { matchPacingWord, pacedForSpeech } from './pacingWords';

test.each([
  ['Pavu, say that again.', 'repeat'],
  ['That’s enough!', 'stop'],
  ['  Slow   down… ', 'slower'],
  ['and then?', 'go-on'],
  ['stop the music please', null],
  ['Pavu', null],
  ['', null],
])('"%s" is the pacing word %s', (transcript, word) => expect(matchPacingWord(transcript)).toBe(word));

// The period in 3.5 has no space after it, and the final space has no text after it.
test('the slower pace pauses between sentences only', () => {
  expect(pacedForSpeech('One. Two!\n 3.5 three? ', 'slower')).toBe('One. … Two! … 3.5 three? ');
  expect(pacedForSpeech('One. Two', 'normal')).toBe('One. Two');
});
