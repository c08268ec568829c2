import { commonGivenNames } from './givenNames';
import { normalizePavuName } from './pavuName';
import { haveLikeVowels, lettersOf, soundsLike } from './phonetics';
import { isCalendarOrNumberWord, isProtectedWord } from './protectedWords';

const minimumWordLength = 3;
/** Longer names go first, so that "Mary Jane" wins over "Jane". */
const nameSizes = [3, 2, 1];
const possessive = /['’]s$/;

interface Token {
  text: string;
  isWord: boolean;
}

/** Respells the words that sound like one of `names`, for a recognizer that cannot be given a vocabulary. */
export function correctTranscript(
  transcript: string,
  names: readonly string[],
  { isOffTheRecord = false } = {},
): string {
  const tokens = tokenize(normalizePavuName(transcript));
  const words = tokens.filter((token) => token.isWord);
  const wordsOfNames = names.map((name) => name.trim().split(/\s+/));
  const knownWords = new Set(wordsOfNames.flat().map(lettersOf));
  const replaced = new Set<Token>();
  const changes: string[] = [];

  for (const size of nameSizes) {
    const candidates = wordsOfNames.filter((name) => name.length === size);
    for (let start = 0; start + size <= words.length; start++) {
      const window = words.slice(start, start + size);
      if (window.some((word) => replaced.has(word))) continue;

      const heard = window.map((word) => word.text);
      const name = findMisheardName(heard, candidates, knownWords);
      if (!name) continue;

      window.forEach((word, index) => {
        word.text = name[index] ?? word.text;
        replaced.add(word);
      });
      const [before, after] = [heard.join(' '), name.join(' ')];
      if (before.toLowerCase() !== after.toLowerCase()) changes.push(`"${before}" → "${after}"`);
    }
  }

  if (changes.length > 0 && !isOffTheRecord) console.log(`🔤 Heard ${changes.join(', ')}`);
  return tokens.map((token) => token.text).join('');
}

/** The one name that the words sound like. With several to choose from, what was heard is the best guess. */
function findMisheardName(heard: string[], names: string[][], knownWords: ReadonlySet<string>): string[] | undefined {
  const letters = lettersOf(heard.join(''));
  if (letters.length < minimumWordLength || (heard.length === 1 && isProtectedWord(letters))) return undefined;

  const spellingOf = (words: string[]) => words.map(lettersOf).join(' ');
  const spelled = names.filter((words) => spellingOf(words) === spellingOf(heard));
  if (spelled.length > 0) return spelled.find((words) => words.join() === heard.join()) ?? spelled[0];

  const alike = names.filter((words) => words.every((word, index) => soundsLike(heard[index] ?? '', word)));
  if (new Set(alike.map(spellingOf)).size !== 1) return undefined;
  return alike.find((words) => words.every((word, index) => mayBecome(heard[index] ?? '', word, knownWords)));
}

/** A word that means something as it stands is no mishearing. */
function mayBecome(heard: string, nameWord: string, knownWords: ReadonlySet<string>): boolean {
  if (lettersOf(heard) === lettersOf(nameWord)) return true;
  if (knownWords.has(lettersOf(heard)) || isCalendarOrNumberWord(heard)) return false;
  if (possessive.test(heard) && !possessive.test(nameWord)) return false;
  // A recognizer guesses at the vowels only of what it took for a name, and did not know.
  const isStrangeName = /^\p{Lu}/u.test(heard) && !commonGivenNames.has(lettersOf(heard));
  return isStrangeName || haveLikeVowels(heard, nameWord);
}

/** Alternating runs of word characters and of everything else; joined, they give the text back. */
function tokenize(text: string): Token[] {
  const runs = text.match(/[\p{L}\p{N}'’-]+|[^\p{L}\p{N}'’-]+/gu) ?? [];
  return runs.map((run) => ({ text: run, isWord: lettersOf(run) !== '' }));
}
