const maximumNormalizedDistance = 0.4;
const maximumLengthDifference = 0.4;

/** Each rewrite works on what the ones before it left, so the order matters. */
const soundRewrites: [RegExp, string][] = [
  [/[^a-z]/g, ''],
  [/^(?:[kgp](?=n)|w(?=r))/, ''],
  [/^x/, 's'],
  [/ph/g, 'f'],
  [/sch/g, 'sk'],
  [/sh|ti(?=on)|ci(?=a)/g, 'x'],
  [/ch/g, 'x'],
  [/th/g, 't'],
  [/ck|q/g, 'k'],
  [/c(?=[eiy])/g, 's'],
  [/c/g, 'k'],
  [/d?g(?=[eiy])/g, 'j'],
  [/gh(?![aeiou])/g, ''],
  [/(?!^)h/g, ''],
  [/x/g, 'ks'],
  [/z/g, 's'],
  [/w(?![aeiouy])/g, ''],
  [/mb$/, 'm'],
  [/[aeiouy]+/g, 'a'],
  [/(.)\1+/g, '$1'],
];

export function lettersOf(word: string): string {
  return word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');
}

/** Roughly how an English speaker says the word, with every vowel written as "a". */
export function phoneticKey(word: string): string {
  return soundRewrites.reduce((key, [pattern, sound]) => key.replace(pattern, sound), word.toLowerCase());
}

export function soundsLike(heard: string, name: string): boolean {
  const heardLetters = lettersOf(heard);
  const nameLetters = lettersOf(name);
  if (!heardLetters || !nameLetters) return false;
  if (heardLetters === nameLetters) return true;

  const heardKey = phoneticKey(heardLetters);
  const nameKey = phoneticKey(nameLetters);
  if (!heardKey || consonantsOf(heardKey) !== consonantsOf(nameKey)) return false;

  const lengthDifference = Math.abs(heardLetters.length - nameLetters.length);
  return (
    lengthDifference / Math.max(heardLetters.length, nameLetters.length) <= maximumLengthDifference &&
    editDistance(heardKey, nameKey) / Math.max(heardKey.length, nameKey.length) <= maximumNormalizedDistance
  );
}

/** The key hears all vowels alike. This tells "Tim" from "Tom" and "Jake" from "Jack", but not "Jon" from "John". */
export function haveLikeVowels(first: string, second: string): boolean {
  return outerVowelsOf(first) === outerVowelsOf(second);
}

/** The first vowel, and the one that the word ends in. A final "e" lengthens "Jane" and stresses "Danielle". */
function outerVowelsOf(word: string): string {
  const spelling = lettersOf(word.normalize('NFD'))
    .replace(/(?:ie|e[ey]|y)$/, 'i')
    .replace(/^([^aeiouy]*[aeiou])([^aeiou])e$/, '$1i$2')
    .replace(/(?<=[^aeiou])(?<!ell|ett)e$|h$/, '')
    .replace(/ee|y/g, 'i')
    .replace(/a[uw]/g, 'o');
  return `${/[aeiou]+/.exec(spelling)?.[0]} ${/[aeiou]$/.exec(spelling)?.[0]}`;
}

function consonantsOf(key: string): string {
  return key.replaceAll('a', '');
}

/** Levenshtein distance, kept one row of the table at a time. */
function editDistance(from: string, to: string): number {
  let row = Array.from(to, (_, index) => index + 1);
  for (const [position, letter] of [...from].entries()) {
    let diagonal = position;
    let left = position + 1;
    row = row.map((above, index) => {
      left = Math.min(left + 1, above + 1, diagonal + (letter === to[index] ? 0 : 1));
      diagonal = above;
      return left;
    });
  }
  return row.at(-1) ?? from.length;
}
