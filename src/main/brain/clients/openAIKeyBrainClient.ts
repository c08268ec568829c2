/*
 * Streams one brain request to OpenAI's chat completions endpoint, using the key and model given
 * at construction. The request becomes a chat body, `sendOrExplain` runs the fetch, and
 * `readChatStream` turns the streamed answer into a `BrainResponse`. A fetch that throws, an HTTP
 * error and an answer without a body each become an `apiKeyBrainError`, whose problem is chosen
 * from the status and the vendor's error fields. Nothing changes on the instance between calls.
 */
import { errorMessage } from '@common/errors';
import { isOutOfCredit, readVendorError, type VendorError, vendorAuthHeaders, vendorURL } from '@main/shell/vendors';
import { apiKeyBrainError, type BrainError, type BrainProblem } from '../brainErrors';
import type { BrainRequest, BrainResponse, ModelClient } from '../modelClient';
import { toChatMessages } from './chatMessages';
import { readChatStream } from './chatStream';
import { encodeBody, sendOrExplain } from './exchange';

/** Reasoning counts against the budget, so a small one can be spent before the first word. */
const minimumCompletionTokens = 4096;

export class OpenAIKeyBrainClient implements ModelClient {
  readonly brainId = 'openai-key';
  readonly label = 'OpenAI';
  readonly #apiKey: string;

  constructor(
    apiKey: string,
    private readonly model: string,
  ) {
    this.#apiKey = apiKey;
  }

  /**
   * The least reasoning that the model accepts; undefined for one that does not reason.
   * From gpt-5.4 on, this endpoint takes tools only with none.
   */
  get reasoningEffort(): 'none' | 'low' | undefined {
    // "gpt-5.4" gives 5 and 4, so 'none'; "gpt-5" has no minor, which counts as 0, so 'low'.
    // "gpt-4.1" gives undefined. A name such as "o3" does not match here, leaves both at 0, and
    // gets its 'low' from the second pattern.
    const [, major = 0, minor = 0] = /^gpt-(\d)(?:\.(\d+))?/.exec(this.model) ?? [];
    if (Number(major) > 5 || (Number(major) === 5 && Number(minor) >= 4)) return 'none';
    return /^(gpt-5|o\d)/.test(this.model) ? 'low' : undefined;
  }

  async streamMessage(request: BrainRequest): Promise<BrainResponse> {
    const openAIChatCompletionsURL = vendorURL('openai', '/v1/chat/completions');
    const headers = { 'content-type': 'application/json', ...vendorAuthHeaders('openai', this.#apiKey) };
    const body = encodeBody(this.buildBody(request));
    const response = await sendOrExplain(request, {
      send: (signal) => fetch(openAIChatCompletionsURL, { method: 'POST', headers, body, signal }),
      explainSendError: (error) => apiKeyBrainError('openai', 'unreachable', errorMessage(error)),
      explainHttpError,
    });
    if (!response.body) throw apiKeyBrainError('openai', 'unreachable', 'No response body');
    return readChatStream(response.body, request);
  }

  private buildBody(request: BrainRequest) {
    const tools = request.tools.map(({ name, description, input_schema }) => ({
      type: 'function',
      function: { name, description, parameters: input_schema },
    }));
    return {
      model: this.model,
      stream: true,
      messages: toChatMessages(request.system, request.messages),
      max_completion_tokens: Math.max(request.maxTokens, minimumCompletionTokens),
      ...(tools.length > 0 && { tools }),
      reasoning_effort: this.reasoningEffort,
    };
  }
}

async function explainHttpError(response: Response): Promise<BrainError> {
  const error = await readVendorError(response);
  const detail = `${response.status} ${error.code}: ${error.message}`;
  return apiKeyBrainError('openai', problemOfAnswer(response.status, error), detail);
}

/**
 * The order matters: an error that `isOutOfCredit` recognises is reported as 'no-credit' even when
 * its status is 429, which would otherwise read as 'rate-limited'.
 */
function problemOfAnswer(status: number, error: VendorError): BrainProblem {
  if (status === 401 || status === 403) return 'key-rejected';
  if (isOutOfCredit(error)) return 'no-credit';
  if (status === 429) return 'rate-limited';
  if (status === 404 || error.code === 'model_not_found') return 'model-unavailable';
  // The model turned down the effort that `reasoningEffort` chose from its name. Any other 400
  // that gets this far ends as 'unreachable'.
  if (status === 400 && `${error.param} ${error.message}`.includes('reasoning_effort')) return 'model-unavailable';
  return status >= 500 ? 'busy' : 'unreachable';
}
