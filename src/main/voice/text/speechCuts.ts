import { hasOpenVoiceMarkup, stripVoiceCues } from './voiceMarkup';

const minimumSentenceLength = 10;
const minimumFirstClauseLength = 14;
const maximumBufferedLength = 180;

const sentenceEndPattern = /[.!?…]["')\]]?\s+/g;
const clauseEndPattern = /[,;:—–]\s+/;
const liveBoundaryPattern = new RegExp(`(${sentenceEndPattern.source})|${clauseEndPattern.source}`, 'g');

function endOf(match: RegExpExecArray): number {
  return match.index + match[0].length;
}

function canStandAlone(text: string, minimumLength: number): boolean {
  return stripVoiceCues(text).length >= minimumLength && !hasOpenVoiceMarkup(text.trimEnd());
}

function firstClauseCut(text: string): number | undefined {
  const mark = clauseEndPattern.exec(text);
  return mark && canStandAlone(text.slice(0, endOf(mark)), minimumFirstClauseLength) ? endOf(mark) : undefined;
}

function sentenceCut(text: string): number | undefined {
  const ends = Array.from(text.matchAll(sentenceEndPattern), endOf);
  return ends.find((end) => canStandAlone(text.slice(0, end), minimumSentenceLength));
}

function longTextCut(text: string): number | undefined {
  if (text.length <= maximumBufferedLength) return undefined;
  const comma = text.lastIndexOf(', ', maximumBufferedLength);
  return comma > minimumSentenceLength && !hasOpenVoiceMarkup(text.slice(0, comma + 1)) ? comma + 2 : undefined;
}

/** The first piece of `text` that is worth voicing alone, or null while it has to wait for more. */
export function takeCompleteSentence(text: string, acceptsClause: boolean): { sentence: string; rest: string } | null {
  const cut = (acceptsClause ? firstClauseCut(text) : undefined) ?? sentenceCut(text) ?? longTextCut(text);
  return cut === undefined ? null : { sentence: text.slice(0, cut).trim(), rest: text.slice(cut) };
}

/** Divides text for a live voice into whole sentences, the whole clauses after them, and what has to wait. */
export function takeLiveChunks(text: string): { sentences: string; clauses: string; rest: string } {
  let sentencesEnd = 0;
  let clausesEnd = 0;
  for (const boundary of text.matchAll(liveBoundaryPattern)) {
    if (hasOpenVoiceMarkup(text.slice(0, endOf(boundary)))) continue;
    clausesEnd = endOf(boundary);
    if (boundary[1]) sentencesEnd = clausesEnd;
  }
  if (clausesEnd === 0 && text.length > maximumBufferedLength && !hasOpenVoiceMarkup(text)) {
    clausesEnd = text.lastIndexOf(' ') + 1;
  }
  return {
    sentences: text.slice(0, sentencesEnd),
    clauses: text.slice(sentencesEnd, clausesEnd),
    rest: text.slice(clausesEnd),
  };
}
