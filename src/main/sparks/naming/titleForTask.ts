import { capitalize } from '@common/text';

const maximumTitleWords = 7;
const clauseEnd = /[.!?\n]|, (?:and|then) /;
const opener = /^(?:please|can you|could you|go|hey pavu,?)\s+/i;

/** The title of a spark that was sent without one: the first words of its task. */
export function titleForTask(task: string): string {
  const [clause = ''] = task.trim().split(clauseEnd, 1);
  const words = clause.replace(opener, '').trim().split(/\s+/).slice(0, maximumTitleWords);
  return capitalize(words.join(' ').replace(/[,;:]+$/, '')) || 'New spark';
}
