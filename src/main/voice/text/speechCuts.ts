import { endOf, sentenceEndPattern, sentenceEndsIn } from '@common/voice/sentences';
import { spokenLengthOf } from '@common/voice/spokenLength';
import { hasOpenVoiceMarkup, stripVoiceCues } from '@common/voice/voiceMarkup';
import { speakableText } from './speakableText';

const minimumSentenceLength = 10;
const minimumFirstClauseLength = 14;
const maximumBufferedLength = 180;

const clauseEndPattern = /[,;:—–،؛]\s+|(?<!\d)[，、；：]\s*/;
const commaPattern = /[,،] |(?<!\d)[，、]/g;
const liveBoundaryPattern = new RegExp(`(${sentenceEndPattern.source})|${clauseEndPattern.source}`, 'gu');
const upToLastWordGapPattern = /^.*\p{L}{2} (?=\p{L}{2})/su;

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
