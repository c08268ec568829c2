/*
 * Rebuilds an answer from the chunks of a Chat Completions stream. Text is passed on as it
 * arrives, while tool calls come in fragments that are collected by index and parsed once the
 * stream is over. An error chunk, or a stream that ends without a finish reason, throws a
 * BrainError instead of returning a partial answer.
 */
import { tryParseJson } from '@common/json';
import { isOutOfCredit } from '@main/shell/vendors';
import { z } from 'zod';
import { apiKeyBrainError } from '../brainErrors';
import { parseToolInput, type ToolUseBlock, textBlock } from '../messages';
import type { BrainResponse, StopReason, StreamCallbacks } from '../modelClient';
import { readServerSentEvents } from './serverSentEvents';

const stopReasonsByFinishReason = new Map<string, StopReason>([
  ['stop', 'end_turn'],
  ['tool_calls', 'tool_use'],
  ['length', 'max_tokens'],
  ['content_filter', 'refusal'],
]);

const text = z.string().nullish();
const callPieceSchema = z.object({
  index: z.number(),
  id: text,
  function: z.object({ name: text, arguments: text }).nullish(),
});
const choiceSchema = z.object({
  delta: z.object({ content: text, refusal: text, tool_calls: z.array(callPieceSchema).nullish() }).nullish(),
  finish_reason: text,
});
/**
 * An error of the wrong shape becomes an empty object, which is still truthy and so still fails
 * the turn. Unreadable choices become an empty list, and the chunk then adds nothing.
 */
const chunkSchema = z.object({
  error: z
    .object({ type: text, code: text.catch(null), message: text })
    .nullish()
    .catch({}),
  choices: z.array(choiceSchema).catch([]),
});

type HeldCall = { id: string; name: string; argumentText: string };

/** Reads a streamed OpenAI chat completion into content blocks. It reports no usage. */
export async function readChatStream(
  body: ReadableStream<Uint8Array>,
  callbacks: StreamCallbacks = {},
): Promise<BrainResponse> {
  const calls = new Map<number, HeldCall>();
  let answer = '';
  let finishReason = '';
  let isRefusal = false;

  for await (const { data } of readServerSentEvents(body)) {
    if (data === '[DONE]') break;
    const chunk = chunkSchema.safeParse(tryParseJson(data)).data;
    if (chunk?.error) {
      const problem = isOutOfCredit(chunk.error) ? 'no-credit' : 'unreachable';
      throw apiKeyBrainError('openai', problem, chunk.error.message ?? 'OpenAI stream error');
    }

    const { delta, finish_reason } = chunk?.choices[0] ?? {};
    // A refusal is streamed in its own field, but its words are shown like any other text.
    const words = (delta?.content ?? '') + (delta?.refusal ?? '');
    if (words) {
      answer += words;
      callbacks.onTextDelta?.(words);
    }
    if (delta?.refusal) isRefusal = true;
    for (const piece of delta?.tool_calls ?? []) extendCall(calls, piece, callbacks);
    // Later chunks may carry a null reason, which must not erase one already seen.
    finishReason = finish_reason || finishReason;
  }
  if (!finishReason)
    throw apiKeyBrainError('openai', 'unreachable', 'The stream ended before the answer was complete.');

  const toolUses = [...calls].sort(([a], [b]) => a - b).map(([, call]) => toToolUse(call));
  // Tool calls turn any ending but a refusal into 'tool_use', so calls that came with a 'stop' are
  // still seen as such.
  const endReason = isRefusal ? 'refusal' : (stopReasonsByFinishReason.get(finishReason) ?? 'unknown');
  return {
    content: answer ? [textBlock(answer), ...toolUses] : toolUses,
    stopReason: toolUses.length > 0 && endReason !== 'refusal' ? 'tool_use' : endReason,
  };
}

function extendCall(
  calls: Map<number, HeldCall>,
  piece: z.infer<typeof callPieceSchema>,
  callbacks: StreamCallbacks,
): void {
  // Until a piece brings an id, the call goes by its index, for example call_0.
  const call = calls.get(piece.index) ?? { id: `call_${piece.index}`, name: '', argumentText: '' };
  calls.set(piece.index, call);
  if (piece.id) call.id = piece.id;
  call.name += piece.function?.name ?? '';
  if (!piece.function?.arguments) return;

  call.argumentText += piece.function.arguments;
  // Reports the whole argument text so far, and only once the name is known, since the callback
  // needs it to tell which tool is being written.
  if (call.name) callbacks.onToolInputDelta?.(call.name, call.argumentText);
}

function toToolUse({ id, name, argumentText }: HeldCall): ToolUseBlock {
  return { type: 'tool_use', id, name, input: parseToolInput(argumentText) };
}
