/*
 * Writes reply parts as server-sent events in two formats: messagesForm for Anthropic's message
 * streams and chatForm for OpenAI's chat chunks. The caller starts with opening, passes the parts
 * to content in order and finishes with closing or error, unless the reply breaks off. Both forms
 * count blocks or calls between these steps, so each response needs a form of its own.
 */
import type { StopReason } from '@main/brain/modelClient';
import { newId } from '@main/shell/newId';
import type { ReplyPart } from './replyParts';

/**
 * The parts that carry content; streamReply deals with waits, faults and stops before a form sees
 * them.
 */
type ContentPart = Extract<ReplyPart, { type: 'text' | 'thinking' | 'toolCall' | 'block' }>;

/** How one response is written as a vendor's server-sent events. */
export interface WireForm {
  opening(): string;
  content(part: ContentPart, cut: (text: string) => string[]): string[];
  error(code: string, message: string): string;
  closing(stopReason: StopReason): string;
}

const charactersPerToken = 4;

/**
 * Rounds up, so 9 characters count as 3 tokens and none as 0.
 */
function tokensIn(characterCount: number): number {
  return Math.ceil(characterCount / charactersPerToken);
}

/**
 * The signature has to equal what signatureAfter computes for the conversation so far, or the next
 * request that repeats the thinking is refused. The prompt length is in characters.
 */
export function messagesForm(signature: string, promptLength: number): WireForm {
  const event = (type: string, members = {}) => `event: ${type}\ndata: ${JSON.stringify({ type, ...members })}\n\n`;
  let blockCount = 0;
  let outputLength = 0;

  // Start, deltas and stop share one index, and a block is complete before the next one begins.
  const block = (start: object, deltas: object[]) => {
    const index = blockCount++;
    return [
      event('content_block_start', { index, content_block: start }),
      ...deltas.map((delta) => event('content_block_delta', { index, delta })),
      event('content_block_stop', { index }),
    ];
  };
  return {
    opening() {
      const usage = { input_tokens: tokensIn(promptLength), output_tokens: 1 };
      const message = { id: newId('msg'), type: 'message', role: 'assistant', content: [], usage };
      return event('message_start', { message }) + event('ping');
    },
    content(part, cut) {
      if (part.type === 'block') {
        // The input of the service's own tools streams like any other tool's.
        const { input } = part.block;
        // A block without input goes out whole in its start event. One with input starts with an
        // empty input and sends its JSON as a single delta, uncut and not counted in outputLength.
        if (!input) return block(part.block, []);
        return block({ ...part.block, input: {} }, [{ type: 'input_json_delta', partial_json: JSON.stringify(input) }]);
      }
      const whole = part.type === 'toolCall' ? part.inputJSON : part.text;
      outputLength += whole.length;
      const deltas = (type: string, member: string) => cut(whole).map((piece) => ({ type, [member]: piece }));
      if (part.type === 'text') return block({ type: 'text', text: '' }, deltas('text_delta', 'text'));
      if (part.type === 'thinking') {
        const signed = [...deltas('thinking_delta', 'thinking'), { type: 'signature_delta', signature }];
        return block({ type: 'thinking', thinking: '' }, signed);
      }
      const start = { type: 'tool_use', id: newId('toolu'), name: part.name, input: {} };
      return block(start, [
        { type: 'input_json_delta', partial_json: '' },
        ...deltas('input_json_delta', 'partial_json'),
      ]);
    },
    error: (type, message) => event('error', { error: { type, message } }),
    closing: (stop_reason) =>
      event('message_delta', { delta: { stop_reason }, usage: { output_tokens: tokensIn(outputLength) } }) +
      event('message_stop'),
  };
}

/**
 * Reasons missing here, such as end_turn, become 'stop' in closing.
 */
const finishReasons: Partial<Record<StopReason, string>> = {
  tool_use: 'tool_calls',
  max_tokens: 'length',
  refusal: 'content_filter',
};

export function chatForm(): WireForm {
  const event = (data: object) => `data: ${JSON.stringify(data)}\n\n`;
  const chunk = (delta: object, finish_reason: string | null = null) =>
    event({ object: 'chat.completion.chunk', choices: [{ index: 0, delta, finish_reason }] });
  let callCount = 0;

  return {
    opening: () => chunk({ role: 'assistant', content: '' }),
    content(part, cut) {
      if (part.type === 'text') return cut(part.text).map((content) => chunk({ content }));
      // Thinking and ready-made blocks produce no events in this form.
      if (part.type !== 'toolCall') return [];
      const index = callCount++;
      const start = {
        index,
        id: newId('call'),
        type: 'function',
        function: { name: part.name, arguments: '' },
      };
      // Only the first chunk of a call has its id and name; the argument pieces are joined to it
      // by index.
      const pieces = cut(part.inputJSON).map((piece) => ({ index, function: { arguments: piece } }));
      return [start, ...pieces].map((call) => chunk({ tool_calls: [call] }));
    },
    error: (code, message) => event({ error: { code, message } }),
    closing: (stopReason) => `${chunk({}, finishReasons[stopReason] ?? 'stop')}data: [DONE]\n\n`,
  };
}
