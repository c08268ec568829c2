import { isRecord } from '@common/json';
import { z } from 'zod';

/** The `data` of a successful answer, as `schema` reads it. */
export async function readCloudData<Data>(response: Response, schema: z.ZodType<Data>): Promise<Data> {
  const body: unknown = await response.json();
  const parsed = schema.safeParse(isRecord(body) ? body.data : undefined);
  if (parsed.success) return parsed.data;
  // A page may show the message, so the list of fields goes into the cause.
  throw new Error("Pavu Cloud sent an answer that this version can't read.", { cause: z.prettifyError(parsed.error) });
}
