import { hasOpenVoiceMarkup } from './voiceMarkup';

const closer = String.raw`["')\]”’»」』）】]`;
// "e.g." and the factorials "n!" and "(n - 1)!" are read together with what follows them.
const spacedEnd = String.raw`(?:(?<!\b(?:e\.g|i\.e|vs))\.|(?<!(?<![\p{L}'’])[kmnrx]|\b[kmnrx](?: ?[-+−] ?\w)?\))!|[?…।॥؟۔])${closer}?\s+`;
// Nothing need follow these, unless it is the end of a quotation.
const fullWidthEnd = String.raw`[。！？](?!(?<=[「『“（][^」』”）]{0,80})[。！？]*$)[。！？]*${closer}*\s*`;
// Thai has no marks: a space ends the sentence.
const thaiEnd = String.raw`(?<=\p{Script=Thai})\s+(?=\p{Script=Thai})`;

export const sentenceEndPattern = new RegExp(`${spacedEnd}|${fullWidthEnd}|${thaiEnd}`, 'gu');

export function endOf(match: RegExpExecArray): number {
  return match.index + match[0].length;
}

export function sentenceEndsIn(text: string): number[] {
  return Array.from(text.matchAll(sentenceEndPattern), endOf);
}

/** Every sentence, however short, with the white space after it. None ends inside markup. */
export function sentencesOf(text: string): string[] {
  const ends = sentenceEndsIn(text).filter((end) => !hasOpenVoiceMarkup(text.slice(0, end)));
  return [0, ...ends].map((start, index) => text.slice(start, ends[index]));
}
