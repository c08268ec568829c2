import { parseMemoryDate } from '@common/dates';
import { absentUnless, nonBlankText, validItems } from '@common/fieldSchemas';
import { outermostBraces } from '@common/json';
import { z } from 'zod';

const pastDate = absentUnless(
  z
    .string()
    .transform((text) => parseMemoryDate(text))
    .pipe(z.number().refine((time) => time <= Date.now())),
);

const addedFact = z.object({
  statement: nonBlankText,
  category: absentUnless(nonBlankText),
  replaces: validItems(nonBlankText),
  true_since: pastDate,
});
const retiredFact = z.object({ id: nonBlankText, reason: absentUnless(nonBlankText), until: pastDate });
const procedure = z.object({ title: nonBlankText, steps: nonBlankText, app: nonBlankText.nullable().catch(null) });

/** A field of the wrong type counts as absent, so that no write can fail on it with half of the pass stored. */
const dreamResult = z
  .object({
    profile: nonBlankText.nullable().catch(null),
    add_facts: validItems(addedFact),
    retire_facts: validItems(retiredFact),
    retire_fact_ids: validItems(nonBlankText.transform((id) => retiredFact.parse({ id }))),
    procedures: validItems(procedure),
  })
  .transform(({ retire_fact_ids, ...result }) => ({
    ...result,
    retire_facts: [...result.retire_facts, ...retire_fact_ids],
  }));

/** Its dates are times already, and absent when they do not read or lie in the future. */
export type DreamResult = z.infer<typeof dreamResult>;

export function parseDreamResult(rawText: string): DreamResult {
  const json = outermostBraces(rawText);
  if (!json) throw new Error('The brain answered without a JSON object');
  return dreamResult.parse(JSON.parse(json));
}
