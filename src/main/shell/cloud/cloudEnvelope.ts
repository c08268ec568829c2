import { isRecord } from '@common/json';
import { truncate } from '@common/text';
import { z } from 'zod';

/** The `data` of a successful answer, as `schema` reads it. */
export async function readCloudData<Data>(
  response: Response,
  schema: z.ZodType<Data>,
  maximumTextLength = Infinity,
): Promise<Data> {
  const cutText = (_key: string, value: unknown) =>
    typeof value === 'string' ? truncate(value.toWellFormed(), maximumTextLength) : value;
  const body: unknown = JSON.parse(await response.text(), cutText);
  const parsed = schema.safeParse(isRecord(body) ? body.data : undefined);
  if (parsed.success) return parsed.data;
  // A page may show the message, so the list of fields goes into the cause.
  throw new Error("Pavu Cloud sent an answer that this version can't read.", { cause: z.prettifyError(parsed.error) });
}
