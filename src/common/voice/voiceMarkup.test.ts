/*
 * Pins down how markup is stripped, detected and carried from sentence to sentence, mostly through
 * tables of input and expected output. Many rows stop in the middle of a cue or tag, because the
 * functions must also cope with a text that is still growing.
 */
import { expect, test } from 'vitest';
import { carryVoiceMood, hasOpenVoiceMarkup, spokenWordsOf, stripMarkdownForSpeech, voiceTextFor } from './voiceMarkup';

test.each([
  ['[warmly] hello , there [laughs]', 'hello, there'],
  ['<Emphasis>big</Emphasis> news', 'big news'],
  ['say <|phoneme_start|>P AH V\nUW<|phoneme_end|> twice', 'say twice'],
  ['say <|phoneme_start|>P AH', 'say'],
  ['okay [sof', 'okay'],
  ['okay <|pho', 'okay'],
  ['<soft>okay</', 'okay'],
  ['a < b', 'a < b'],
])('the words heard of %j', (text, words) => {
  expect(spokenWordsOf(text)).toBe(words);
});

// A closing tag without a partner opens nothing. In the last row 41 characters follow the "<", one
// more than a possible tag may have, so it counts as plain text.
test.each([
  ['so [soft', true],
  ['<emphasis>this', true],
  ['and <emph', true],
  ['<|phoneme_start|>P AH', true],
  ['<soft><soft>a</soft>', true],
  ['[warm] <emphasis>this</emphasis> one', false],
  ['</soft> okay', false],
  [`a < ${'b'.repeat(40)}`, false],
])('markup is open at the end of %j: %s', (text, isOpen) => {
  expect(hasOpenVoiceMarkup(text)).toBe(isOpen);
});

// Sounds such as "[sighs]" happen once and are left out of the mood. A sentence that leads with
// nothing else keeps the carried mood.
test.each([
  ['[warmly] hi there.', null, '[warmly] hi there.', '[warmly]'],
  ['how are you?', '[warmly]', '[warmly] how are you?', '[warmly]'],
  ['[soft] [sighs] [calm] fine.', '[warmly]', '[soft] [sighs] [calm] fine.', '[soft][calm]'],
  ['[laughs] okay.', '[warmly]', '[laughs] okay.', '[warmly]'],
])('the mood of %j after %j', (sentence, carried, text, mood) => {
  expect(carryVoiceMood(sentence, carried)).toEqual({ text, mood });
});

test('each voice gets its own dialect', () => {
  const text = '[calm] <whisper>psst</whisper>, listen';
  expect(voiceTextFor('elevenlabs', text)).toBe('[calm] [whispers] psst, listen');
  expect(voiceTextFor('fish', text)).toBe(text);
});

test('markdown goes, but the underscores of a control tag stay', () => {
  expect(stripMarkdownForSpeech('**a** `b_c` #d <|phoneme_start|>')).toBe('a bc d <|phoneme_start|>');
});
