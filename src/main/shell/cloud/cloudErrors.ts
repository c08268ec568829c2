import { isAbortError } from '@common/errors';
import { textIfAny } from '@common/fieldSchemas';
import { tryParseJson } from '@common/json';
import { cutTo, truncate } from '@common/text';
import { z } from 'zod';

const maximumQuotedLength = 200;
const maximumFieldProblems = 3;
/** A refusal is shown on pages, kept in the state and read to a brain. */
const maximumMessageLength = 1000;
/** All that `fetch` says without a network, and when an answer breaks off. */
const fetchFailures = ['fetch failed', 'terminated'];

const cloudErrorBody = z.object({
  code: textIfAny,
  message: z.union([z.string(), z.array(z.string()).transform((lines) => lines.join(', '))]).catch(''),
  details: z.array(z.object({ path: z.coerce.string(), message: z.string() })).catch([]),
});
type CloudErrorBody = z.infer<typeof cloudErrorBody>;

export class CloudApiError extends Error {
  override readonly name = 'CloudApiError';

  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

export function isNotFound(error: unknown): boolean {
  return error instanceof CloudApiError && error.status === 404;
}

/** Consumes the body of an answer that is not 2xx. */
export async function readCloudApiError(response: Response): Promise<CloudApiError> {
  const { status } = response;
  const { code, message, details } = await readErrorBody(response);
  const problems = details.slice(0, maximumFieldProblems).map((detail) => `${detail.path}: ${detail.message}`);
  const explained = message && problems.length > 0 ? `${message} (${problems.join('; ')})` : message;
  const told = truncate(explained, maximumMessageLength) || `Pavu Cloud error (${status})`;
  return new CloudApiError(status, code ? cutTo(code, maximumQuotedLength) : `HTTP_${status}`, told);
}

/** One short text for the log; consumes the body. */
export async function readErrorMessage(response: Response): Promise<string> {
  const { code, message } = await readErrorBody(response);
  return message || code || `HTTP ${response.status}`;
}

/** The cloud could not be reached: it neither refused, nor did the caller cancel. A time-out counts. */
export function isNetworkError(error: unknown): boolean {
  return !(error instanceof CloudApiError) && !isAbortError(error);
}

/** The cloud may have done what was asked. With a 502, or 504 and above, something in front of it got no answer either. */
export function isAnswerLost(error: unknown): boolean {
  return !(error instanceof CloudApiError) || error.status === 502 || error.status >= 504;
}

/** One line on a failed cloud call, for a page or a brain to read. */
export function placeErrorText(error: unknown): string {
  // A proxy's own page ends in the JSON parser's complaint.
  const isTelling = error instanceof Error && !fetchFailures.includes(error.message) && !(error instanceof SyntaxError);
  return (isTelling && error.message) || "Couldn't reach Pavu Cloud.";
}

async function readErrorBody(response: Response): Promise<CloudErrorBody> {
  // The status alone still makes an error when the body breaks off.
  const text = await response.text().catch(() => '');
  const body = cloudErrorBody.safeParse(tryParseJson(text));
  return body.data ?? { message: cutTo(text, maximumQuotedLength), details: [] };
}
