/*
 * Small builders and ready-made Zod fields that tool schemas combine; they check arguments when a
 * call is parsed and carry the hints the brain reads.
 */
import { parseMemoryDate } from '@common/dates';
import { z } from 'zod';

export const noInputSchema = z.object({});

export function textSchema(minimumLength: number, maximumLength: number) {
  return z.string().min(minimumLength).max(maximumLength);
}

/**
 * Both limits are inclusive, so 0 and 17 are refused. toModelJSONSchema leaves minimum and maximum
 * in, so the brain sees this range, unlike the text lengths.
 */
export const screenNumberSchema = z
  .int()
  .min(1)
  .max(16)
  .optional()
  .describe('The screen number from the image label. Leave out for the screen the cursor is on.');

export const screenRefSchema = z
  .string()
  .max(8)
  .optional()
  .describe(
    'An item of <screen_map>, such as "#12". The point lands exactly on it, so x and y are not needed. Not for an item that has moved since the user spoke.',
  );

export const sendsToSchema = z
  .string()
  .max(120)
  .optional()
  .describe(
    'When this sends, posts, pays or deletes: who or what it goes to, exactly as the screen shows it. Pavu shows it to the user before it goes out.',
  );

/**
 * JSON Schema can't carry a refinement, so the brain learns of this check from a field's
 * description, or from failureMessage once describeInvalidArguments has put it into its text.
 */
export function dateSchema(failureMessage: string) {
  return z
    .string()
    .max(40)
    .refine((text) => parseMemoryDate(text) !== null, failureMessage);
}

export const isoDateSchema = dateSchema('must be an ISO date like 2026-10-03 or date-time like 2026-10-03T14:30');
