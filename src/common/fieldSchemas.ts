import { z } from 'zod';
import { isRecord, tryParseJson } from './json';
import { cutTo } from './text';

export const maximumShortTextLength = 500;

export const nonBlankText = z.string().regex(/\S/);

/** An id, a title or a name. */
export const shortText = nonBlankText.max(maximumShortTextLength);

/** "YYYY-MM-DD"; only the pattern is checked, not the calendar. */
export const dateKey = z.string().regex(/^\d{4}-\d{2}-\d{2}$/);

/** Any text that parses as a time. */
export const timeText = z.string().refine((text) => !Number.isNaN(Date.parse(text)));

/** Rewritten in the UTC form that the cloud expects. */
export const utcTime = timeText.transform((text) => new Date(text).toISOString());

export const textOrNull = z.string().nullable().default(null);
export const textIfAny = absentUnless(z.string());
export const falseUnlessTrue = z.boolean().catch(false);
export const trueUnlessFalse = z.boolean().catch(true);

/** A text that is shortened, not refused, when it is too long. */
export function textCutTo(maximumLength: number, text = z.string()) {
  return text.transform((value) => cutTo(value, maximumLength));
}

/** A text that holds JSON, as a database column or a form field does. */
export function jsonText<Schema extends z.ZodType>(schema: Schema) {
  return z.string().transform(tryParseJson).pipe(schema);
}

/** An optional field whose bad value counts as absent instead of spoiling its record. */
export function absentUnless<Schema extends z.ZodType>(schema: Schema) {
  return schema.optional().catch(undefined);
}

/** A list without its bad items; anything but a list counts as an empty one. */
export function validItems<Item>(item: z.ZodType<Item>) {
  return z
    .array(z.unknown())
    .catch([])
    .transform((items) => items.flatMap((candidate) => item.safeParse(candidate).data ?? []));
}

/** Changes to a record: the fields that are valid and nothing else, so that the result can be merged as it is. */
export function changesTo<Shape extends z.ZodRawShape>(record: z.ZodObject<Shape>) {
  const fields = new Map(Object.entries(record.shape));
  const isAccepted = ([key, value]: [string, unknown]) => {
    const field = fields.get(key);
    return field !== undefined && value !== undefined && z.safeParse(field, value).success;
  };
  const keepAccepted = (changes: unknown) =>
    isRecord(changes) ? Object.fromEntries(Object.entries(changes).filter(isAccepted)) : {};
  return z.preprocess(keepAccepted, record.partial()).prefault({});
}
