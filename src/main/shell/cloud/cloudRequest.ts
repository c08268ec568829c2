import { secondMs } from '@common/durations';
import type { z } from 'zod';
import { timeoutSignal } from '../timing';
import { accountService } from './accountService';
import { readCloudData } from './cloudEnvelope';
import { CloudApiError, readCloudApiError } from './cloudErrors';

const defaultTimeoutMs = 15 * secondMs;

export interface CloudRequestOptions {
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Members that are `undefined` are left out. */
  query?: Record<string, string | number | boolean | undefined>;
  /** Sent as JSON, unless it is a multipart form or a blob, which name their own type. */
  body?: unknown;
  timeoutMs?: number;
  signal?: AbortSignal;
  /** Cuts every text of the answer. For what goes into the state, which every window is sent many times a second. */
  maximumTextLength?: number;
}

/** The `data` of the cloud's answer, as `schema` reads it. Fails with a `CloudApiError` when the cloud refuses. */
export async function cloudJSONRequest<Data>(
  apiPath: string,
  schema: z.ZodType<Data>,
  options: CloudRequestOptions = {},
): Promise<Data> {
  return forSameUser(async () =>
    readCloudData(await cloudResponse(apiPath, options), schema, options.maximumTextLength),
  );
}

/** A request of which only the success matters. */
export async function cloudWrite(apiPath: string, options: CloudRequestOptions): Promise<void> {
  const answer = await forSameUser(async () => (await cloudResponse(apiPath, options)).text());
  // A proxy's own page comes with a good status too, and then nothing was written.
  if (answer) JSON.parse(answer);
}

/** The raw body of an answer that is a file or a picture. */
export async function cloudDownload(
  apiPath: string,
  options: CloudRequestOptions = {},
): Promise<{ data: Buffer; mime: string }> {
  return forSameUser(async () => {
    const response = await cloudResponse(apiPath, options, '*/*');
    const mime = response.headers.get('content-type') ?? 'application/octet-stream';
    return { data: Buffer.from(await response.arrayBuffer()), mime };
  });
}

/** Fails as signed out when the user has changed by the end of the work, so that nobody is handed another's answer. */
export async function forSameUser<Result>(work: () => Promise<Result>): Promise<Result> {
  const isSameUser = accountService.noteUser();
  const result = await work();
  if (!isSameUser()) throw new CloudApiError(401, 'SIGNED_OUT', 'Not signed in');
  return result;
}

async function cloudResponse(
  apiPath: string,
  options: CloudRequestOptions,
  accept = 'application/json',
): Promise<Response> {
  const { method = 'GET', query = {}, body, timeoutMs = defaultTimeoutMs, signal } = options;
  const isRaw = body instanceof FormData || body instanceof Blob;
  const isJson = body !== undefined && !isRaw;
  const response = await accountService.authorizedFetch(apiPath + queryText(query), {
    method,
    headers: { accept, ...(isJson && { 'content-type': 'application/json' }) },
    body: isRaw ? body : JSON.stringify(body),
    signal: timeoutSignal(timeoutMs, signal),
  });
  if (!response.ok) throw await readCloudApiError(response);
  return response;
}

function queryText(query: NonNullable<CloudRequestOptions['query']>): string {
  const parameters = new URLSearchParams();
  for (const [name, value] of Object.entries(query)) {
    if (value !== undefined) parameters.set(name, String(value));
  }
  return parameters.size > 0 ? `?${parameters}` : '';
}
