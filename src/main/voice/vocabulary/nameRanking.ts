/*
 * Turns remembered text into a list of names ordered by score. Runs of capitalized words are cut
 * from the profile, facts and procedures, and every occurrence adds its source's weight to that
 * exact spelling. Spellings of one name are then merged and their scores summed, so a name found
 * often can outrank one from a weightier source.
 */
import { dayMs } from '@common/durations';
import { sum } from '@common/numbers';
import { commonCapitalizedWords } from './commonCapitalizedWords';

export interface RememberedFact {
  statement: string;
  category: string;
  createdAt: number;
}

export interface RememberedProcedure {
  title: string;
  appName?: string | null;
}

interface Remembered {
  profile: string;
  facts: readonly RememberedFact[];
  procedures: readonly RememberedProcedure[];
}

type ScoredName = [name: string, score: number];

const profileWeight = 3;
const procedureWeight = 2;
const defaultCategoryWeight = 1.5;
/**
 * A Map, because a plain object would answer a category such as "constructor" with an inherited
 * function instead of undefined.
 */
const categoryWeights = new Map(
  Object.entries({
    person: 4,
    people: 4,
    contact: 4,
    family: 4,
    friend: 4,
    colleague: 4,
    work: 3,
    project: 3,
    company: 3,
    business: 3,
    tool: 2,
    environment: 2,
    preference: 1,
    general: 1,
  }),
);
const recentFactMs = 30 * dayMs;
const recentFactFactor = 1.3;

const maximumWordsPerName = 3;
const maximumNameWordLength = 30;
/** "Anna", and also "eBay". */
const nameWordPattern = /^\p{Ll}*\p{Lu}[\p{L}\p{N}'’.-]*$/u;

/** The names in what Pavu remembers, the one most worth listening for first. */
export function rankNames({ profile, facts, procedures }: Remembered, now: number): string[] {
  const scores = new Map<string, number>();
  const score = (text: string, weight: number) => {
    for (const name of extractNames(text)) scores.set(name, (scores.get(name) ?? 0) + weight);
  };

  score(profile, profileWeight);
  for (const fact of facts) score(fact.statement, weightOfFact(fact, now));
  for (const { title, appName } of procedures) {
    score(title, procedureWeight);
    score(appName ?? '', procedureWeight);
  }
  return bestFirst(mergeSpellings(scores));
}

function weightOfFact({ category, createdAt }: RememberedFact, now: number): number {
  const weight = categoryWeights.get(category.toLowerCase()) ?? defaultCategoryWeight;
  // A fact exactly 30 days old no longer counts as recent. A fresh "person" fact weighs 4 × 1.3 =
  // 5.2.
  return now - createdAt < recentFactMs ? weight * recentFactFactor : weight;
}

function extractNames(text: string): string[] {
  // Markup becomes a space rather than vanishing, so "**Zoë** (Acme)" stays two words and yields
  // "Zoë Acme".
  return text
    .replace(/[*_`#>[\]()"“”]/g, ' ')
    .split(/[.!?;:\r\n]+/)
    .flatMap(runsOfNameWords)
    .map((run) => run.slice(0, maximumWordsPerName).join(' '))
    .filter((name) => /\p{L}{2}/u.test(name));
}

function runsOfNameWords(sentence: string): string[][] {
  const words = sentence.split(/\s+/).map((word) => word.replace(/^[^\p{L}\p{N}]+|[^\p{L}\p{N}]+$/gu, ''));
  // Any other word opens a new run, so runs may be empty; they join to "" and the caller's
  // two-letter filter drops them.
  const runs: string[][] = [[]];
  for (const word of words.filter(Boolean)) {
    if (isNameWord(word)) runs.at(-1)?.push(word);
    else runs.push([]);
  }
  return runs;
}

function isNameWord(word: string): boolean {
  return (
    word.length <= maximumNameWordLength &&
    nameWordPattern.test(word) &&
    !commonCapitalizedWords.has(word.toLowerCase())
  );
}

/** "Anna", "ANNA" and "Anna's" are one name, which takes the spelling that scored best. */
function mergeSpellings(scores: Map<string, number>): ScoredName[] {
  // The possessive is dropped from the key here and again from the winning spelling, which may
  // itself be "Anna’s".
  const spellingsByKey = Map.groupBy(scores, ([name]) => withoutPossessive(name.toLowerCase()));
  return [...spellingsByKey].map(([key, spellings]) => [
    withoutPossessive(bestFirst(spellings)[0] ?? key),
    sum(spellings.map(([, score]) => score)),
  ]);
}

function withoutPossessive(name: string): string {
  return name.replace(/['’]s$/i, '');
}

function bestFirst(names: ScoredName[]): string[] {
  // The sort is stable, so equal scores keep the order in which the names were first found,
  // profile first.
  return names.toSorted(([, first], [, second]) => second - first).map(([name]) => name);
}
