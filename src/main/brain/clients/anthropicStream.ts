/*
 * Rebuilds a complete message from Anthropic's server-sent events. Each block is opened by its
 * start event, grown by deltas that name its index, and turned into finished content when
 * message_stop arrives. Callbacks fire along the way, so a caller may already have used text from
 * an answer that later fails. Only message_stop returns a result; an error event or an early end
 * throws.
 */
import { type BrainUsage, emptyUsage } from '@common/brain/brainUsage';
import { isRecord, tryParseJson } from '@common/json';
import { type ContentBlock, parseToolInput } from '../messages';
import { type BrainResponse, knownStopReasons, type StopReason, type StreamCallbacks } from '../modelClient';
import { anthropicEventSchema, type BlockDelta, type BlockStart, type StreamUsage } from './anthropicEvents';
import { readServerSentEvents } from './serverSentEvents';

export class AnthropicStreamError extends Error {
  override readonly name = 'AnthropicStreamError';

  constructor(
    readonly errorType: string,
    message: string,
  ) {
    super(message);
  }
}

/**
 * The tool input stays raw text until the block closes, since a partial piece of JSON cannot be
 * parsed by itself.
 */
type OpenBlock = { block: BlockStart; inputJSON: string; citations: unknown[] };

/** Gathers a streamed answer into content blocks, handing text and tool input on as each piece arrives. */
export async function readAnthropicMessageStream(
  body: ReadableStream<Uint8Array>,
  callbacks: StreamCallbacks = {},
): Promise<Required<BrainResponse>> {
  const blocks = new Map<number, OpenBlock>();
  const usage = emptyUsage();
  let stopReason: StopReason = 'unknown';

  for await (const { data } of readServerSentEvents(body)) {
    // Data that is not JSON or matches no schema gives undefined, which no case matches, so the
    // event is skipped.
    const event = anthropicEventSchema.safeParse(tryParseJson(data)).data;
    switch (event?.type) {
      case 'message_start':
        mergeUsage(usage, event.message.usage);
        break;
      case 'content_block_start':
        blocks.set(event.index, { block: event.content_block, inputJSON: '', citations: [] });
        break;
      case 'content_block_delta': {
        // A block whose start did not parse was never stored, so its deltas are dropped with it.
        const open = blocks.get(event.index);
        if (open) applyDelta(open, event.delta, callbacks);
        break;
      }
      case 'message_delta': {
        mergeUsage(usage, event.usage);
        const reason = event.delta?.stop_reason;
        // A missing reason keeps the earlier one, while a reason not on the known list becomes
        // 'unknown'.
        if (reason) stopReason = knownStopReasons.find((known) => known === reason) ?? 'unknown';
        break;
      }
      case 'message_stop': {
        // Blocks are put in order of index, whatever order they were opened in. A block that
        // closes to null becomes an empty list, which flatMap removes.
        const content = [...blocks].sort(([a], [b]) => a - b).flatMap(([, open]) => closeBlock(open) ?? []);
        return { content, stopReason, usage };
      }
      case 'error':
        throw new AnthropicStreamError(event.error.type, event.error.message);
    }
  }
  throw new AnthropicStreamError('incomplete_stream', 'The brain stream ended before the message was complete.');
}

function applyDelta(open: OpenBlock, delta: BlockDelta, callbacks: StreamCallbacks): void {
  const { block } = open;
  if (delta.type === 'text_delta' && block.type === 'text') {
    block.text += delta.text;
    callbacks.onTextDelta?.(delta.text);
  } else if (delta.type === 'citations_delta') {
    open.citations.push(delta.citation);
  } else if (delta.type === 'input_json_delta') {
    open.inputJSON += delta.partial_json;
    // Unlike onTextDelta, which gets just the new piece, this hands over all the input so far.
    // Tools that run on the server are not reported.
    if (block.type === 'tool_use') callbacks.onToolInputDelta?.(block.name, open.inputJSON);
  } else if (delta.type === 'thinking_delta' && block.type === 'thinking') {
    block.thinking += delta.thinking;
  } else if (delta.type === 'signature_delta' && block.type === 'thinking') {
    block.signature += delta.signature;
  }
}

/**
 * Empty text is dropped because the Messages API rejects empty text blocks when the conversation
 * is sent back. Citations are attached only if some arrived.
 */
function closeBlock({ block, inputJSON, citations }: OpenBlock): ContentBlock | null {
  switch (block.type) {
    case 'text':
      if (block.text === '') return null;
      return citations.length > 0 ? { ...block, citations } : block;
    case 'tool_use':
      return { ...block, input: parseToolInput(inputJSON) };
    case 'server_tool_use': {
      const input = tryParseJson(inputJSON);
      return { ...block, input: isRecord(input) ? input : {} };
    }
    default:
      return block;
  }
}

/** The stream reports running totals, so a counter only ever rises. */
function mergeUsage(usage: BrainUsage, reported: StreamUsage): void {
  // Taking the maximum avoids counting twice: 1 output token reported at the start and 25 later
  // give 25, not 26. A counter that was not reported counts as 0 and changes nothing.
  const raise = (counter: keyof BrainUsage, total = 0) => {
    usage[counter] = Math.max(usage[counter], total);
  };
  raise('inputTokens', reported?.input_tokens);
  raise('outputTokens', reported?.output_tokens);
  raise('cacheCreationInputTokens', reported?.cache_creation_input_tokens);
  raise('cacheReadInputTokens', reported?.cache_read_input_tokens);
  raise('webSearchRequests', reported?.server_tool_use?.web_search_requests);
  raise('webFetchRequests', reported?.server_tool_use?.web_fetch_requests);
}
