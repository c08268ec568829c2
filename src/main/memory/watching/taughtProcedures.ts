import type { MemoryProcedure } from '@common/memory/memoryRecords';
import { isSameTitle } from '../memoryInput';
import { significantWords } from '../significantWords';

/** The opening words of the steps of every procedure that the user demonstrated. */
export const taughtProcedureMarker = 'taught by the user';

export function isTaught(procedure: MemoryProcedure): boolean {
  return procedure.steps.startsWith(taughtProcedureMarker);
}

/** Saving replaces a procedure of the same title, and what the user taught is worth more than a brain's summary of it. */
export function isTaughtTitle(title: string, procedures: MemoryProcedure[]): boolean {
  return procedures.some((procedure) => isTaught(procedure) && isSameTitle(procedure.title, title));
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

function phrasingsOf({ title, steps }: MemoryProcedure): string[] {
  const [header = ''] = steps.split('\n', 1);
  return [title, ...(header.match(/"[^"]*"/g) ?? [])];
}
