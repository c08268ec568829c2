import { expect, test } from 'vitest';
import { beginsWithPlainNo } from './plainNo';

test('a no is known behind its lead-in, and not inside another word or later in a yes', () => {
  const noes = ['No', ' "NO!"', 'nooo', 'Um, please don’t.', 'Absolutely not', "I'd rather not", 'Nein', '不要', '👎'];
  const others = ['Yes', 'ok', 'Now, please', 'Notes only', 'Please do', 'Yes, I do not need them', 'Of course'];
  expect([...noes, ...others].filter(beginsWithPlainNo)).toEqual(noes);
});
