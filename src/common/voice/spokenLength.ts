import { countWords } from '../text';

/** A Han or kana character is a whole syllable, and no space parts its word from the next. */
export const syllableCharacter = String.raw`[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}ー]`;

const lettersPerSyllable = 3;
const syllablePattern = new RegExp(syllableCharacter, 'gu');
const unspacedWordPattern = new RegExp(String.raw`${syllableCharacter}{1,2}\p{P}*`, 'gu');

/** How long the text takes to say, as the length of an English text that takes as long. */
export function spokenLengthOf(text: string): number {
  return text.replace(syllablePattern, '_'.repeat(lettersPerSyllable)).length;
}

/** Counts the words of Chinese and Japanese too, at two characters each. */
export function countSpokenWords(text: string): number {
  return countWords(text.replace(unspacedWordPattern, ' _ '));
}
