import { spokenLengthOf } from '@common/voice/spokenLength';
import { speakableText } from './speakableText';
import { hasOpenVoiceMarkup, stripVoiceCues } from './voiceMarkup';

const minimumSentenceLength = 10;
const minimumFirstClauseLength = 14;
const maximumBufferedLength = 180;

const closer = String.raw`["')\]”’»」』）】]`;
// "e.g." and the factorials "n!" and "(n - 1)!" are read together with what follows them.
const spacedEnd = String.raw`(?:(?<!\b(?:e\.g|i\.e|vs))\.|(?<!(?<![\p{L}'’])[kmnrx]|\b[kmnrx](?: ?[-+−] ?\w)?\))!|[?…।॥؟۔])${closer}?\s+`;
// Nothing need follow these, unless it is the end of a quotation.
const fullWidthEnd = String.raw`[。！？](?!(?<=[「『“（][^」』”）]{0,80})[。！？]*$)[。！？]*${closer}*\s*`;
// Thai has no marks: a space ends the sentence.
const thaiEnd = String.raw`(?<=\p{Script=Thai})\s+(?=\p{Script=Thai})`;

const sentenceEndPattern = new RegExp(`${spacedEnd}|${fullWidthEnd}|${thaiEnd}`, 'gu');
const clauseEndPattern = /[,;:—–،؛]\s+|(?<!\d)[，、；：]\s*/;
const commaPattern = /[,،] |(?<!\d)[，、]/g;
const liveBoundaryPattern = new RegExp(`(${sentenceEndPattern.source})|${clauseEndPattern.source}`, 'gu');
const upToLastWordGapPattern = /^.*\p{L}{2} (?=\p{L}{2})/su;

function endOf(match: RegExpExecArray): number {
  return match.index + match[0].length;
}

/** A number takes about as long to say in any language as in English. */
function lengthAloud(text: string): number {
  return spokenLengthOf(speakableText(text));
}

function isTooLong(text: string): boolean {
  return lengthAloud(text) > maximumBufferedLength;
}

function canStandAlone(text: string, minimumLength: number): boolean {
  return lengthAloud(stripVoiceCues(text)) >= minimumLength && !hasOpenVoiceMarkup(text.trimEnd());
}

export function firstLetterOf(text: string): string {
  return /\p{L}/u.exec(stripVoiceCues(text))?.[0] ?? '';
}

/** Numbers alone do not tell in which language they are to be read. */
function waitsForLetter(text: string): boolean {
  return firstLetterOf(text) === '' && !isTooLong(text);
}

function firstClauseCut(text: string): number | undefined {
  const mark = clauseEndPattern.exec(text);
  return mark && canStandAlone(text.slice(0, endOf(mark)), minimumFirstClauseLength) ? endOf(mark) : undefined;
}

function sentenceEndsIn(text: string): number[] {
  return Array.from(text.matchAll(sentenceEndPattern), endOf);
}

function sentenceCut(text: string): number | undefined {
  return sentenceEndsIn(text).find((end) => canStandAlone(text.slice(0, end), minimumSentenceLength));
}

function longTextCut(text: string): number | undefined {
  if (!isTooLong(text)) return undefined;
  const commas = [...text.matchAll(commaPattern)].filter(({ index }) => index <= maximumBufferedLength);
  const comma = commas.findLast(({ index }) => !isTooLong(text.slice(0, index)));
  if (!comma || comma.index <= minimumSentenceLength) return undefined;
  return hasOpenVoiceMarkup(text.slice(0, comma.index + 1)) ? undefined : endOf(comma);
}

/** Every sentence, however short, with the white space after it. None ends inside markup. */
export function sentencesOf(text: string): string[] {
  const ends = sentenceEndsIn(text).filter((end) => !hasOpenVoiceMarkup(text.slice(0, end)));
  return [0, ...ends].map((start, index) => text.slice(start, ends[index]));
}

/** The first piece of `text` that is worth voicing alone, or null while it has to wait for more. */
export function takeCompleteSentence(text: string, acceptsClause: boolean): { sentence: string; rest: string } | null {
  if (waitsForLetter(text)) return null;
  const cuts = [acceptsClause ? firstClauseCut(text) : undefined, sentenceCut(text) ?? longTextCut(text)];
  const cut = Math.min(...cuts.filter((end) => end !== undefined));
  return cut > text.length ? null : { sentence: text.slice(0, cut).trim(), rest: text.slice(cut) };
}

/** Divides text for a live voice into whole sentences, the whole clauses after them, and what has to wait. */
export function takeLiveChunks(text: string): { sentences: string; clauses: string; rest: string } {
  if (waitsForLetter(text)) return { sentences: '', clauses: '', rest: text };
  let sentencesEnd = 0;
  let clausesEnd = 0;
  for (const boundary of text.matchAll(liveBoundaryPattern)) {
    const end = endOf(boundary);
    if (hasOpenVoiceMarkup(text.slice(0, end))) continue;
    if (boundary[1]) sentencesEnd = end;
    // How a number is read depends on the language, which it may take the whole sentence to tell.
    if (!/\d/.test(text.slice(sentencesEnd, end)) || isTooLong(text.slice(sentencesEnd))) clausesEnd = end;
  }
  if (clausesEnd === 0 && isTooLong(text) && !hasOpenVoiceMarkup(text)) {
    clausesEnd = upToLastWordGapPattern.exec(text)?.[0].length ?? text.lastIndexOf(' ') + 1;
  }
  return {
    sentences: text.slice(0, sentencesEnd),
    clauses: text.slice(sentencesEnd, clausesEnd),
    rest: text.slice(clausesEnd),
  };
}
