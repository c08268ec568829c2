import { errorMessage } from '@common/errors';
import { apiKeyBrainError, type BrainError, type BrainProblem } from '../brainErrors';
import type { BrainRequest, BrainResponse, ModelClient } from '../modelClient';
import { toChatMessages } from './chatMessages';
import { readChatStream } from './chatStream';
import { encodeBody, sendOrExplain } from './exchange';
import { readVendorError, vendorAuthHeaders, vendorURL } from './vendors';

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

  /** The least reasoning that the model accepts; undefined for one that does not reason. */
  get reasoningEffort(): 'none' | 'low' | undefined {
    if (this.model.startsWith('gpt-6')) return 'none';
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
  const { code, message } = await readVendorError(response);
  return apiKeyBrainError('openai', problemOfAnswer(response.status, code), `${response.status} ${code}: ${message}`);
}

function problemOfAnswer(status: number, code: string): BrainProblem {
  if (status === 401 || status === 403) return 'key-rejected';
  if (status === 429) return code === 'insufficient_quota' ? 'no-credit' : 'rate-limited';
  if (status === 404 || code === 'model_not_found') return 'model-unavailable';
  return status >= 500 ? 'busy' : 'unreachable';
}
