/*
 * Streams a brain request through the signed-in account to the cloud's messages endpoint. The body
 * is the shared Messages body plus the tier, purpose and turn id. Failures are explained at three
 * points: while sending, from the HTTP status, and from an error met while reading the stream. All
 * three end in a `cloudBrainError`.
 */
import { errorMessage } from '@common/errors';
import { accountService } from '@main/shell/cloud/accountService';
import { readCloudApiError } from '@main/shell/cloud/cloudErrors';
import { type BrainError, type BrainProblem, cloudBrainError } from '../brainErrors';
import type { BrainRequest, BrainResponse, ModelClient } from '../modelClient';
import { encodeBody, eventStreamHeaders, readStreamOrExplain, sendOrExplain } from './exchange';
import { buildMessagesBody } from './messagesBody';

const busyStreamErrors = new Set(['overloaded_error', 'rate_limit_error']);

/** Pavu's own brain. The cloud always streams, and picks the model by the request's tier. */
export class PavuCloudBrainClient implements ModelClient {
  readonly brainId = 'cloud';
  readonly label = 'Pavu Cloud';

  async streamMessage(request: BrainRequest): Promise<BrainResponse> {
    const { tier, purpose, turnId } = request;
    const body = encodeBody({ ...buildMessagesBody(request), tier, purpose, turnId });
    const response = await sendOrExplain(request, {
      send: (signal) =>
        accountService.authorizedFetch('/brain/messages', {
          method: 'POST',
          headers: eventStreamHeaders,
          body,
          signal,
        }),
      explainSendError,
      explainHttpError,
    });
    // The HTTP status has been judged by now, so an error in the stream is sorted by its own type:
    // 'overloaded_error' and 'rate_limit_error' mean 'busy', as 429 and 5xx do in
    // `problemOfStatus`.
    return readStreamOrExplain(response, request, (error) =>
      cloudBrainError(busyStreamErrors.has(error.errorType) ? 'busy' : 'unreachable', error.message),
    );
  }
}

function explainSendError(error: unknown): BrainError {
  // Timeouts are told apart by name, since an aborted fetch rejects with the signal's reason
  // rather than with a class of its own.
  const isTimeout = error instanceof Error && error.name === 'TimeoutError';
  return cloudBrainError('unreachable', isTimeout ? 'Pavu Cloud took too long to answer' : errorMessage(error));
}

async function explainHttpError(response: Response): Promise<BrainError> {
  const { status, code, message } = await readCloudApiError(response);
  return cloudBrainError(problemOfStatus(status), `${status} ${code}: ${message}`);
}

function problemOfStatus(status: number): BrainProblem {
  if (status === 401) return 'signed-out';
  return status === 429 || status >= 500 ? 'busy' : 'unreachable';
}
