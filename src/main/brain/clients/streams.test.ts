/*
 * Checks the stream readers from raw bytes up: server-sent events first, then the Messages stream
 * and the chat stream built for the two kinds of API. Each test encodes events to bytes, wraps
 * them in a body and compares the reader's result and callbacks with what is expected. Several
 * repeat this for the cuts that `everyCutOf` yields, because a network chunk may end inside a
 * character, a line break or a JSON value.
 */
import { everyCutOf } from '@dev/testing/cuts';
import { describe, expect, it, vi } from 'vitest';
import { readAnthropicMessageStream } from './anthropicStream';
import { readChatStream } from './chatStream';
import { readServerSentEvents } from './serverSentEvents';

const bytesOf = (text: string) => new TextEncoder().encode(text);
/**
 * A string goes out as it stands, which lets a test send '[DONE]' or broken JSON; anything else is
 * serialised first.
 */
const eventsOf = (...events: unknown[]) =>
  bytesOf(events.map((event) => `data: ${typeof event === 'string' ? event : JSON.stringify(event)}\n\n`).join(''));

/**
 * One chunk per piece, then a close, so a reader also meets the regular end of the body.
 */
function bodyOf(pieces: Uint8Array[]): ReadableStream<Uint8Array> {
  return new ReadableStream({
    start(controller) {
      for (const piece of pieces) controller.enqueue(piece);
      controller.close();
    },
  });
}

it('reads the same server-sent events wherever the bytes are cut', async () => {
  // The comment and `id:` lines are ignored, and the space after the event name is trimmed. Data
  // loses one leading space at most, so "data:  two" keeps the other. "lost" has no data: it
  // yields no event, and its name must not carry over to the next one. The last event counts
  // although no blank line follows it.
  const text = ': hi\r\nevent: a \r\ndata:é😀\r\ndata:  two\r\nid: 1\r\n\r\nevent: lost\n\ndata: last';
  for (const pieces of everyCutOf(bytesOf(text))) {
    const events = [];
    for await (const event of readServerSentEvents(bodyOf(pieces))) events.push(event);
    expect(events).toEqual([
      { event: 'a', data: 'é😀\n two' },
      { event: null, data: 'last' },
    ]);
  }
});

describe('the Messages stream', () => {
  const start = (index: number, content_block: object) => ({ type: 'content_block_start', index, content_block });
  const delta = (index: number, delta: object) => ({ type: 'content_block_delta', index, delta });
  const stop = { type: 'message_stop' };

  it('gives the same text, tool input and usage wherever the bytes are cut', async () => {
    // Block 1 starts before block 0, yet the content must come out in index order. The string that
    // is not valid JSON sits between two deltas and must be skipped without ending the stream.
    const bytes = eventsOf(
      {
        type: 'message_start',
        message: { usage: { input_tokens: 9, output_tokens: 1, cache_read_input_tokens: null } },
      },
      start(1, { type: 'tool_use', id: 't', name: 'draw' }),
      start(0, { type: 'text' }),
      delta(0, { type: 'text_delta', text: 'naïve 😀' }),
      '{"broken',
      delta(1, { type: 'input_json_delta', partial_json: '{"a":' }),
      delta(1, { type: 'input_json_delta', partial_json: '"✓"}' }),
      { type: 'message_delta', delta: { stop_reason: 'tool_use' }, usage: { output_tokens: 57 } },
      { type: 'message_delta', delta: {}, usage: { output_tokens: 3, server_tool_use: { web_search_requests: 2 } } },
      stop,
    );
    for (const pieces of everyCutOf(bytes)) {
      const heard: string[] = [];
      const response = await readAnthropicMessageStream(bodyOf(pieces), {
        onTextDelta: (text) => heard.push(text),
        onToolInputDelta: (name, json) => heard.push(name + json),
      });
      // The tool callback gets all of the input JSON so far, not just the newest piece, which is
      // why the second call repeats the first one's text.
      expect(heard).toEqual(['naïve 😀', 'draw{"a":', 'draw{"a":"✓"}']);
      // The output count stays at 57 although a later event says 3, and a null cache count becomes
      // 0.
      expect(response).toMatchObject({
        content: [{ text: 'naïve 😀' }, { id: 't', input: { a: '✓' } }],
        stopReason: 'tool_use',
        usage: { inputTokens: 9, outputTokens: 57, cacheReadInputTokens: 0, webSearchRequests: 2 },
      });
    }
  });

  it('keeps what must be sent back, and leaves out what it does not know', async () => {
    const searchResult = { type: 'web_search_tool_result', tool_use_id: 's', content: [{ url: 'u' }] };
    // Blocks 1 and 7 both have their input broken off. The server tool's becomes an empty object,
    // while the other tool keeps the raw text under `unparseable_arguments`. Block 6 receives no
    // input at all and gets an empty object too. The unknown 'hologram' block is left out.
    const bytes = eventsOf(
      start(0, { type: 'thinking' }),
      delta(0, { type: 'thinking_delta', thinking: 'hm' }),
      delta(0, { type: 'signature_delta', signature: 'sig' }),
      start(1, { type: 'server_tool_use', id: 's', name: 'web_search' }),
      delta(1, { type: 'input_json_delta', partial_json: '{"q' }),
      start(2, searchResult),
      start(3, { type: 'text', text: 'so' }),
      delta(3, { type: 'citations_delta', citation: { url: 'u' } }),
      start(4, { type: 'text', text: '' }),
      start(5, { type: 'hologram' }),
      start(6, { type: 'tool_use', id: 'a', name: 'wait' }),
      start(7, { type: 'tool_use', id: 'b', name: 'wait' }),
      delta(7, { type: 'input_json_delta', partial_json: '{"sec' }),
      { type: 'message_delta', delta: { stop_reason: 'new_reason' } },
      stop,
    );
    const { content, stopReason } = await readAnthropicMessageStream(bodyOf([bytes]));
    // A stop reason that the reader does not know must not pass through under its own name.
    expect(stopReason).toBe('unknown');
    expect(content).toEqual([
      { type: 'thinking', thinking: 'hm', signature: 'sig' },
      { type: 'server_tool_use', id: 's', name: 'web_search', input: {} },
      searchResult,
      { type: 'text', text: 'so', citations: [{ url: 'u' }] },
      { type: 'tool_use', id: 'a', name: 'wait', input: {} },
      { type: 'tool_use', id: 'b', name: 'wait', input: { unparseable_arguments: '{"sec' } },
    ]);
  });

  it('lets go of a body that stays open after the message', async () => {
    const cancel = vi.fn();
    // This body is never closed, so the read can finish only if `message_stop` ends it, and the
    // connection is freed only if the reader then cancels.
    await readAnthropicMessageStream(new ReadableStream({ start: (body) => body.enqueue(eventsOf(stop)), cancel }));
    expect(cancel).toHaveBeenCalled();
  });

  it('fails on an error event that names nothing', async () => {
    // With no details in the event, the type and the message both fall back to defaults.
    await expect(readAnthropicMessageStream(bodyOf([eventsOf({ type: 'error' })]))).rejects.toMatchObject({
      errorType: 'error',
      message: 'The brain stream failed.',
    });
  });
});

describe('the chat stream', () => {
  // An undefined `finish_reason`, like an undefined `id` below, disappears in JSON.stringify, so
  // the event simply lacks the field.
  const chunk = (delta: object, finish_reason?: string) => ({ choices: [{ delta, finish_reason }] });
  const call = (index: number, piece: object, id?: string) => chunk({ tool_calls: [{ index, id, function: piece }] });

  it('joins interleaved tool calls wherever the bytes are cut', async () => {
    // Call 1 sends arguments before its name and never an id, so its id is made from its index:
    // 'call_1'. Call 0 has its name split into 'cl' and 'ick'. The event without choices changes
    // nothing, and reading stops at '[DONE]'. With finished calls present, 'length' still gives
    // 'tool_use'.
    const bytes = eventsOf(
      chunk({ content: 'voilà 😀' }),
      call(1, { arguments: '{"a"' }),
      call(0, { name: 'cl' }, 'first'),
      { choices: [] },
      call(1, { name: 'zoom', arguments: ':1}' }),
      call(0, { name: 'ick' }),
      chunk({}, 'length'),
      '[DONE]',
      chunk({ content: 'never read' }),
    );
    for (const pieces of everyCutOf(bytes)) {
      const onToolInputDelta = vi.fn();
      expect(await readChatStream(bodyOf(pieces), { onToolInputDelta })).toEqual({
        content: [
          { type: 'text', text: 'voilà 😀' },
          { type: 'tool_use', id: 'first', name: 'click', input: {} },
          { type: 'tool_use', id: 'call_1', name: 'zoom', input: { a: 1 } },
        ],
        stopReason: 'tool_use',
      });
      // Input is reported once the tool's name is known. The first piece, '{"a"', is therefore
      // held back and arrives together with ':1}'. The click call has no arguments and reports
      // nothing.
      expect(onToolInputDelta.mock.calls).toEqual([['zoom', '{"a":1}']]);
    }
  });

  it('hands on the words of a refusal as text', async () => {
    const onTextDelta = vi.fn();
    // Refusal text comes in a field of its own, here beside a null content, and its pieces must be
    // joined just as content is.
    const bytes = eventsOf(chunk({ content: null, refusal: "I can't" }), chunk({ refusal: '.' }, 'stop'));
    expect(await readChatStream(bodyOf([bytes]), { onTextDelta })).toEqual({
      content: [{ type: 'text', text: "I can't." }],
      stopReason: 'refusal',
    });
    expect(onTextDelta.mock.calls).toEqual([["I can't"], ['.']]);
  });

  it('asks for no tool when the filter cut its call off', async () => {
    // 'content_filter' outweighs the tool call that is already there; otherwise a call that was
    // cut off could be carried out.
    const bytes = eventsOf(call(0, { name: 'click' }), chunk({}, 'content_filter'));
    expect(await readChatStream(bodyOf([bytes]))).toMatchObject({ stopReason: 'refusal' });
  });

  // Neither the end of the body nor '[DONE]' counts as a finish: without a finish reason, half a
  // sentence would pass for the whole reply.
  it.each([[chunk({ content: 'take the dose of' })], [call(0, { name: 'click' }), '[DONE]']])(
    'has broken off without a finish reason',
    async (...events) => {
      await expect(readChatStream(bodyOf([eventsOf(...events)]))).rejects.toMatchObject({ problem: 'unreachable' });
    },
  );

  it.each([
    ['length', 'max_tokens'],
    ['something_new', 'unknown'],
  ])('does not take a reply that ended with %s for a whole one', async (finishReason, expected) => {
    // The text alone looks complete, so the stop reason is the one sign that the reply was cut
    // short or ended in an unfamiliar way.
    const { stopReason } = await readChatStream(bodyOf([eventsOf(chunk({ content: 'a' }, finishReason))]));
    expect(stopReason).toBe(expected);
  });
});
