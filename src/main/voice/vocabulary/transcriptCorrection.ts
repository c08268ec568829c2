import { normalizePavuName } from './pavuName';
import { lettersOf, soundsLike } from './phonetics';
import { isProtectedWord } from './protectedWords';

const minimumWordLength = 3;
/** Longer names go first, so that "Mary Jane" wins over "Jane". */
const nameSizes = [3, 2, 1];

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
  const replaced = new Set<Token>();
  const changes: string[] = [];

  for (const size of nameSizes) {
    const candidates = wordsOfNames.filter((name) => name.length === size);
    for (let start = 0; start + size <= words.length; start++) {
      const window = words.slice(start, start + size);
      if (window.some((word) => replaced.has(word))) continue;

      const heard = window.map((word) => word.text);
      const name = findMisheardName(heard, candidates);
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

/** The first name that the words sound like, unless they already spell it. */
function findMisheardName(heard: string[], names: string[][]): string[] | undefined {
  const letters = lettersOf(heard.join(''));
  if (letters.length < minimumWordLength || (heard.length === 1 && isProtectedWord(letters))) return undefined;

  const name = names.find((words) => words.every((word, index) => soundsLike(heard[index] ?? '', word)));
  return name?.join(' ') === heard.join(' ') ? undefined : name;
}

/** Alternating runs of word characters and of everything else; joined, they give the text back. */
function tokenize(text: string): Token[] {
  const runs = text.match(/[\p{L}\p{N}'’-]+|[^\p{L}\p{N}'’-]+/gu) ?? [];
  return runs.map((run) => ({ text: run, isWord: lettersOf(run) !== '' }));
}
