const baseTranscriptionKeyterms = [
  'Pavu',
  'spark',
  'sparks',
  'Claude',
  'Anthropic',
  'OpenAI',
  'Xcode',
  'Vercel',
  'Next.js',
  'localhost',
];
const maximumMemoryKeyterms = 20;
const maximumTranscriptionKeyterms = 50;

/** For a listener that is given no vocabulary of its own. */
export const ownNameKeyterms = (): string[] => ['Pavu'];

/** What a recognizer should listen for, best first: the fixed terms, names from memory, then words on the screen. */
export function buildTranscriptionKeyterms(
  memoryNames: readonly string[],
  contextualKeyterms: readonly string[],
): string[] {
  const terms = [...baseTranscriptionKeyterms, ...memoryNames.slice(0, maximumMemoryKeyterms), ...contextualKeyterms];
  return uniqueIgnoringCase(terms.map((term) => term.trim()).filter(Boolean)).slice(0, maximumTranscriptionKeyterms);
}

/** Keeps the first spelling of each term. */
export function uniqueIgnoringCase(terms: readonly string[]): string[] {
  const spellings = Map.groupBy(terms, (term) => term.toLowerCase());
  return [...spellings.values()].flatMap((group) => group.slice(0, 1));
}
