/*
 * Sends a request to Anthropic's Messages API with the user's own key and returns the streamed
 * answer. The exchange helpers do the sending and reading, and this client supplies the headers,
 * the body and the translation of failures into BrainErrors. Failures arrive by three routes: no
 * response at all, an HTTP error status, or an error inside a stream that began well.
 */
import { errorMessage } from '@common/errors';
import { isOutOfCredit, readVendorError, type VendorError, vendorAuthHeaders, vendorURL } from '@main/shell/vendors';
import { apiKeyBrainError, type BrainError, type BrainProblem } from '../brainErrors';
import type { BrainRequest, BrainResponse, BrainToolSchema, ModelClient } from '../modelClient';
import { steppedTools } from '../tools/toolGroups';
import { encodeBody, eventStreamHeaders, readStreamOrExplain, sendOrExplain } from './exchange';
import { buildMessagesBody } from './messagesBody';
import { spokenTurnThinking } from './spokenThinking';

export class AnthropicKeyBrainClient implements ModelClient {
  readonly brainId = 'anthropic-key';
  readonly label = 'Anthropic';
  readonly #apiKey: string;

  constructor(
    apiKey: string,
    private readonly model: string,
  ) {
    this.#apiKey = apiKey;
  }

  async streamMessage(request: BrainRequest): Promise<BrainResponse> {
    const headers = { ...eventStreamHeaders, ...vendorAuthHeaders('anthropic', this.#apiKey) };
    // For an agent's request the thinking part is false, and spreading false adds no fields. The
    // messages body is spread last, so its fields win where names coincide.
    const body = encodeBody({
      model: this.model,
      stream: true,
      ...(request.purpose !== 'agent' && spokenTurnThinking(this.model)),
      ...buildMessagesBody({ ...request, tools: request.tools.map(withEagerInput) }),
    });
    const response = await sendOrExplain(request, {
      send: (signal) => fetch(vendorURL('anthropic', '/v1/messages'), { method: 'POST', headers, body, signal }),
      explainSendError: (error) => apiKeyBrainError('anthropic', 'unreachable', errorMessage(error)),
      explainHttpError,
    });
    return readStreamOrExplain(response, request, (error) =>
      apiKeyBrainError('anthropic', problemOfStreamError(error.errorType), error.message),
    );
  }
}

/** Unless asked, Anthropic holds a program back until all of it is written, and the first line would wait for it. */
function withEagerInput(tool: BrainToolSchema): BrainToolSchema & { eager_input_streaming?: true } {
  return steppedTools.has(tool.name) ? { ...tool, eager_input_streaming: true } : tool;
}

async function explainHttpError(response: Response): Promise<BrainError> {
  const error = await readVendorError(response);
  const detail = `${response.status} ${error.type}: ${error.message}`;
  return apiKeyBrainError('anthropic', problemOfAnswer(response.status, error), detail);
}

/**
 * The order of the checks decides. A 400 saying "Credit balance too low for this model" matches
 * both patterns, and testing credit first makes it 'no-credit' instead of 'model-unavailable'. A
 * 402 needs no particular error type, and statuses without a rule of their own split at 500 into
 * 'busy' and 'unreachable'.
 */
function problemOfAnswer(status: number, { type, message }: VendorError): BrainProblem {
  if (status === 402 || isOutOfCredit({ type })) return 'no-credit';
  if (status === 401 || status === 403) return 'key-rejected';
  if (status === 404) return 'model-unavailable';
  if (status === 429) return 'rate-limited';
  if (status === 400 && /credit balance|usage limits/i.test(message)) return 'no-credit';
  if (status === 400 && /model/i.test(message)) return 'model-unavailable';
  return status >= 500 ? 'busy' : 'unreachable';
}

/**
 * By now the response has already counted as a success, so only the error's type is left to judge
 * by.
 */
function problemOfStreamError(errorType: string): BrainProblem {
  if (isOutOfCredit({ type: errorType })) return 'no-credit';
  if (errorType === 'overloaded_error') return 'busy';
  return errorType === 'rate_limit_error' ? 'rate-limited' : 'unreachable';
}
