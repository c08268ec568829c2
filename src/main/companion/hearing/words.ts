const minimumRecallCoverage = 0.6;

/** Without case or punctuation, in which two transcripts of the same speech often differ. */
export function wordsOf(text: string): string[] {
  return text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
}

export function sameWords(first: string, second: string): boolean {
  return wordsOf(first).join(' ') === wordsOf(second).join(' ');
}

/** A recall made on the opening words of a question stands for the whole when they are most of it. */
export function recallCoversQuery(prefetchedText: string, query: string): boolean {
  const prefetched = wordsOf(prefetchedText);
  const asked = wordsOf(query);
  const isLongEnough = prefetched.length > 0 && prefetched.length >= asked.length * minimumRecallCoverage;
  return isLongEnough && prefetched.every((word, index) => word === asked[index]);
}
