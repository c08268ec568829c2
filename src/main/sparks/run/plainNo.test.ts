/*
 * Checks beginsWithPlainNo against two lists of sample replies, one of refusals and one of answers
 * that must not count as such.
 */
import { expect, test } from 'vitest';
import { beginsWithPlainNo } from './plainNo';

test('a no is known behind its lead-in, and not inside another word or later in a yes', () => {
  const noes = ['No', ' "NO!"', 'nooo', 'Um, please don’t.', 'Absolutely not', "I'd rather not", 'Nein', '不要', '👎'];
  noes.push('Mm, no', 'Yeah, no.', 'Deny', 'Forget it', 'Leave my files alone', "We shouldn't", 'The user said no');
  const others = ['Yes', 'ok', 'Now, please', 'Notes only', 'Please do', 'Yes, I do not need them', 'Of course'];
  others.push('Yeah', 'Keep going', 'Yeah, leave only the PDFs', 'Yeah, keep the newest');
  // The filter has to give back exactly the noes, so a missed no fails, and so does a yes taken
  // for one.
  expect([...noes, ...others].filter(beginsWithPlainNo)).toEqual(noes);
});
