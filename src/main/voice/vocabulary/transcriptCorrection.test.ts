/*
 * Pins down which heard words are respelled as a known name or key term and which must stay as
 * they were said. The phonetic keys are checked first, then mended transcripts, then near misses
 * that must not change, with name lists given by hand or built from the fixed terms. A change to
 * the sound rules or word lists has to satisfy both sides.
 */
import { expect, test, vi } from 'vitest';
import { buildTranscriptionKeyterms } from './keyterms';
import { phoneticKey } from './phonetics';
import { correctTranscript } from './transcriptCorrection';

// "Knight" loses its "k", then its "gh", and its vowel becomes "a". "Chris" starts with "ks"
// because "ch" passes through "x" after the rule for a leading "x" has run. Digits leave an empty
// key, which soundsLike rejects.
test.each([
  ['Knight', 'nat'],
  ['Wright', 'rat'],
  ['Catherine', 'katarana'],
  ['Kathryn', 'katran'],
  ['Chris', 'ksras'],
  ['John', 'jan'],
  ['Oscar', 'askar'],
  ['Lamb', 'lam'],
  ['Bridget', 'brajat'],
  ['Hannah', 'hana'],
  ['42', ''],
])('%s sounds like "%s"', (word, key) => expect(phoneticKey(word)).toBe(key));

test.each([
  ['Hey, Pablo, what is this?', [], 'Hey, Pavu, what is this?'],
  ['ok pa vu stop', [], 'ok Pavu stop'],
  ['tell Pablo hey Pablo', [], 'tell Pablo hey Pablo'],
  ['hi Pavonia', [], 'hi Pavonia'],
  ['ask Jon and Kathryn.', ['John', 'Catherine'], 'ask John and Catherine.'],
  ['Shawn and Steven', ['Sean', 'Stephen'], 'Shawn and Steven'],
  ['the Al', ['Thea', 'Ali'], 'the Al'],
  ['mary jane', ['Jayne', 'Mary Jane'], 'Mary Jane'],
  ['Ana, Smyth', ['Anna Smith'], 'Anna, Smith'],
  ['Jon', ['John', 'Jon'], 'Jon'],
  ['Jane, Yousef and Jose', ['Jayne', 'Yusuf', 'José'], 'Jayne, Yusuf and José'],
  ['Sara, Cathy, Ann and Mira', ['Sarah', 'Kathie', 'Anne', 'Meera'], 'Sarah, Kathie, Anne and Meera'],
])('"%s" with %j becomes "%s"', (heard, names, mended) => expect(correctTranscript(heard, names)).toBe(mended));

// "Tim" and "Tom" share the key "tam" and differ in their first vowel. "2nd" and "3rd" reduce to
// the consonants of "Ned" and "Rod", but a leading digit marks them as numbers. "Mondays" counts
// as a calendar word through its stem.
test.each([
  ['Tell Tom and Tim that it moved to Monday the third of June', ['Tom', 'Tim', 'John', 'Mandy']],
  ['Friday at eleven, on Mondays, for twenty-one or ninety', ['Fred', 'Alvin', 'Mendes', 'Twentyman', 'Nanette']],
  ['Jane, Mario, Tim and Dan', ['John', 'Maria', 'Tom', 'Don']],
  ['Jake, Joan, Danielle and Michelle', ['Jack', 'John', 'Daniel', 'Michael']],
  ['Rohan and Amir', ['Ryan', 'Omar']],
  ['on the 2nd or the 3rd', ['Ned', 'Rod']],
  ['a tin and a lemon from the mall', ['Tony', 'Lyman', 'Molly']],
  ["Mario's car", ['Marius']],
  ['Ravi and Revi', ['Ravi', 'Revi']],
  ['ask Rovi', ['Ravi', 'Revi']],
  ["Ravi's desk", ['Ravi', 'Reeves']],
  ['Revi Shah, and Revi', ['Ravi', 'Revi Shah']],
  ['Revi Shah', ['Ravi Shah', 'Revi']],
  ['on Monday Smith leaves', ['Mandy Smith']],
])('"%s" stays as it is with %j', (heard, names) => expect(correctTranscript(heard, names)).toBe(heard));

test('the fixed terms mend near misses and leave everyday words alone', () => {
  const terms = buildTranscriptionKeyterms([], []);
  const everyday = 'Open my mail, once upon a time I called the cloud and asked the piano squad to pave it';
  expect(correctTranscript(everyday, terms)).toBe(everyday);
  // "clod" gives "klad" and "Claude" gives "klada": the same consonants, one edit in five letters,
  // and a length difference of 2 in 6, within both limits of 0.4.
  expect(correctTranscript('ask clod about versel and openai', terms)).toBe('ask Claude about Vercel and OpenAI');
});

// "fails" is protected through its stem "fail", and "don't" is listed without its apostrophe.
test('words from the screen and names from memory leave everyday words alone too', () => {
  const terms = buildTranscriptionKeyterms(['Mel', 'Tim', 'Nate', 'Kathryn'], ['Send', 'Donate', 'Files', 'Reply']);
  const everyday = "I don't know what time the mail was signed, so turn up the sound if this note fails";
  expect(correctTranscript(everyday, terms)).toBe(everyday);
  expect(correctTranscript('mail Catherine', terms)).toBe('mail Kathryn');
});

test('only changes of spelling are logged', () => {
  const log = vi.spyOn(console, 'log');
  // "anna" differs from "Anna" in capitals alone, so it must add no entry.
  correctTranscript('jon and anna', ['John', 'Anna']);
  expect(log.mock.calls).toEqual([['🔤 Heard "jon" → "John"']]);
});
