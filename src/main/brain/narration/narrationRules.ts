/*
 * Decides from wording alone whether text that came with tool calls is worth saying aloud.
 * `milestoneLineIn` narrows the text to its first sentence, then rejects it by length, by work
 * talk and by a reasoning opening. The patterns for these are built once, from the phrase lists.
 */
import { sentencesOf } from '@common/voice/sentences';
import { countSpokenWords } from '@common/voice/spokenLength';

const maximumMilestoneWords = 12;

const reasoningOpenings = [
  'let me (check|think|verify|work|look|confirm|count|figure|double|see|make sure)',
  "let's (check|see|work|figure)",
  'before (i |drawing|explaining)',
  "first,? (let me|i'll|i need|i want)",
  "i('ll)? (need|want) to (check|see|verify|work|look|confirm|figure|make sure)",
  "i'll (check|verify|work out|look|confirm)",
  'i (should|have to) (check|verify|confirm)',
  'checking',
  'quick check',
  'okay,? so',
  'so,? the',
];
const reasoningPattern = new RegExp(String.raw`^\s*${anyOf(reasoningOpenings)}\b`, 'i');

/**
 * Matched anywhere in the sentence, while the reasoning phrases count only at its start.
 */
const workTalk = [
  'look_at_screen|screenshot|screen map|zoom|tool',
  "let me|i'll (try|look|click|check|zoom|scroll|wait)",
  'try again|trying again|once more|retry|instead',
  'hmm|looks like|i see|i can see|seems|appears',
];
const workTalkPattern = new RegExp(String.raw`\b${anyOf(workTalk)}\b`, 'i');

/** Some models write every apostrophe curly. */
function anyOf(phrases: string[]): string {
  // The group makes the anchors around it hold for every phrase, not just the first and last.
  return `(${phrases.join('|').replaceAll("'", "['’]")})`;
}

export function beginsWithReasoning(text: string): boolean {
  return reasoningPattern.test(text);
}

/** The first sentence of what the brain said between two steps, when it is short news rather than talk about the work. */
export function milestoneLineIn(heldText: string): string | null {
  const sentence = sentencesOf(heldText.trim())[0]?.trim();
  if (!sentence || countSpokenWords(sentence) > maximumMilestoneWords) return null;
  if (workTalkPattern.test(sentence) || beginsWithReasoning(sentence)) return null;
  // Punctuation may follow the final mark, so a sentence ending in a full stop and a closing quote
  // gets no second stop, while "found it" becomes "found it.".
  return /[\p{Sentence_Terminal}…]\p{P}*$/u.test(sentence) ? sentence : `${sentence}.`;
}
