import type { BridgeHandlers, RequestName } from '@bridge/mainSide';
import type { BridgeCallResult } from '@bridge/operationKinds';
import type { WindowPage } from '@platform/api/windows';
import { z } from 'zod';
import { placeErrorText } from './cloud/cloudErrors';
import { isPathSegment } from './pathSegment';

/** An area's rows of the bridge. Each handler is given the sending page and arguments that are not checked yet. */
export type PageCalls<Names extends RequestName> = BridgeHandlers<WindowPage, Names>;

/** An id that can stand as one segment of a cloud path. */
export const cloudId = z.string().refine(isPathSegment);

/** Inside `placeCall`, a bad argument becomes the refusal that the page shows. */
export function requireArgument<Value>(schema: z.ZodType<Value>, argument: unknown, refusal: string): Value {
  const parsed = schema.safeParse(argument);
  if (!parsed.success) throw new Error(refusal);
  return parsed.data;
}

/** Turns any failure of the work into one line for the page, which then has nothing to catch. */
export async function placeCall<Value>(work: () => Promise<Value>): Promise<BridgeCallResult<Value>> {
  try {
    return { ok: true, value: await work() };
  } catch (error) {
    return { ok: false, error: placeErrorText(error) };
  }
}

/** `placeCall` for work that has no result. */
export function placeWrite(work: () => Promise<unknown>): Promise<BridgeCallResult> {
  return placeCall(() => work().then(() => null));
}
