import type { MemoryProcedure } from '@common/memory/memoryRecords';

/** The opening words of the steps of every procedure that the user demonstrated. */
export const taughtProcedureMarker = 'taught by the user';

const minimumWordLength = 3;
const requestStopWords = new Set(
  'do my the a an please pavu can you now again run it this that for me and to of one go ahead hey okay ok just'.split(
    ' ',
  ),
);

export function isTaught(procedure: MemoryProcedure): boolean {
  return procedure.steps.startsWith(taughtProcedureMarker);
}

/** The user's words cover half of a phrasing of a taught procedure, or say nothing that the phrasing does not. */
export function isRequestForTaughtProcedure(userText: string, procedures: MemoryProcedure[]): boolean {
  const spoken = significantWords(userText);
  return procedures
    .filter(isTaught)
    .flatMap(phrasingsOf)
    .map(significantWords)
    .some((phrasing) => {
      const shared = [...spoken].filter((word) => phrasing.has(word)).length;
      return shared > 0 && (shared >= phrasing.size / 2 || shared === spoken.size);
    });
}

function significantWords(text: string): Set<string> {
  const words = text.toLowerCase().split(/[^\p{L}\p{N}\p{M}]+/u);
  return new Set(words.filter((word) => word.length >= minimumWordLength && !requestStopWords.has(word)));
}

function phrasingsOf({ title, steps }: MemoryProcedure): string[] {
  const [header = ''] = steps.split('\n', 1);
  return [title, ...(header.match(/"[^"]*"/g) ?? [])];
}
