import { secondMs } from '@common/durations';
import { timeoutSignal } from '@main/shell/timing';
import type { BrainError } from '../brainErrors';
import type { BrainRequest, BrainResponse } from '../modelClient';
import { AnthropicStreamError, readAnthropicMessageStream } from './anthropicStream';

/** For a whole request, the streaming of its answer included. */
const requestTimeoutMs = 120 * secondMs;

export const eventStreamHeaders = { 'content-type': 'application/json', accept: 'text/event-stream' };

/** Text that was cut to a length can end in half an emoji, for which the services refuse the whole request. */
export function encodeBody(body: object): string {
  return JSON.stringify(body, (_, value: unknown) => (typeof value === 'string' ? value.toWellFormed() : value));
}

type Exchange = {
  send(signal: AbortSignal): Promise<Response>;
  explainSendError(error: unknown): BrainError;
  explainHttpError(response: Response): Promise<BrainError>;
};

/** The brain's successful answer. The caller's own cancellation is never explained as a failure of the brain. */
export async function sendOrExplain({ signal }: BrainRequest, exchange: Exchange): Promise<Response> {
  const response = await exchange.send(timeoutSignal(requestTimeoutMs, signal)).catch((error: unknown) => {
    throw signal.aborted ? error : exchange.explainSendError(error);
  });
  if (response.ok) return response;

  const error = await exchange.explainHttpError(response);
  signal.throwIfAborted();
  throw error;
}

export async function readStreamOrExplain(
  response: Response,
  request: BrainRequest,
  explain: (error: AnthropicStreamError) => BrainError,
): Promise<BrainResponse> {
  if (!response.body) throw explain(new AnthropicStreamError('empty_body', 'No response body'));
  try {
    return await readAnthropicMessageStream(response.body, request);
  } catch (error) {
    throw error instanceof AnthropicStreamError ? explain(error) : error;
  }
}
