/*
 * Chooses words from a screen map as hints for a speech recognizer. Item texts are split into
 * words, filtered, reduced to one spelling per word, and ranked by a small score. Words that score
 * zero are dropped, so the result can be shorter than the maximum or empty.
 */
import type { ScreenMap } from './screenMap';

const minimumWordLength = 4;
const maximumWordLength = 30;
const longWordLength = 7;
const defaultKeytermCount = 30;

const commonWords = new Set(
  `this that with from your have will what when where which about there their they them then than been were into only
  also more some such just like over here back each other after before because should could would these those make made
  many much very well onto open close save file edit view help window menu search settings done cancel next page home`.split(
    /\s+/,
  ),
);

/** The words on screen that a recognizer is most likely to mishear: names, codes and long words. */
export function keytermsFromScreenMap({ items }: ScreenMap, maximum = defaultKeytermCount): string[] {
  const firstSpellings = new Map<string, string>();
  for (const word of items.flatMap(({ text }) => wordsIn(text)).filter(isDistinctive)) {
    // The spelling seen first is the one that gets scored: "dashboard" before "Dashboard" counts
    // as lower case.
    if (!firstSpellings.has(word.toLowerCase())) firstSpellings.set(word.toLowerCase(), word);
  }
  return [...firstSpellings.values()]
    .filter((word) => scoreOf(word) > 0)
    .sort((first, second) => scoreOf(second) - scoreOf(first))
    .slice(0, maximum);
}

function wordsIn(text: string): string[] {
  // Apostrophes, dots and hyphens survive inside a word but not at its ends: "(Invoice-2024)."
  // becomes "Invoice-2024". Empty pieces fall to the length check in isDistinctive.
  return text.split(/[^\p{L}\p{M}\p{N}'.-]+/u).map((word) => word.replace(/^['.-]+|['.-]+$/g, ''));
}

function isDistinctive(word: string): boolean {
  const hasUsefulLength = word.length >= minimumWordLength && word.length <= maximumWordLength;
  return hasUsefulLength && !/^\p{N}+$/u.test(word) && !commonWords.has(word.toLowerCase());
}

function scoreOf(word: string): number {
  // "Invoice-2024" scores 2 + 2 + 1 = 5, "Kubernetes" 2 + 1 = 3, "dashboard" 1 and "apple" 0.
  return (/^\p{Lu}/u.test(word) ? 2 : 0) + (/[\d.-]/.test(word) ? 2 : 0) + (word.length >= longWordLength ? 1 : 0);
}
