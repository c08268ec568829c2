/*
 * Describes the stream events as schemas that check and trim the parsed JSON, and derives the
 * types the stream reader works with from them. Fields that are merely useful fall back to a
 * default, while those the reader depends on, such as an index or a tool's id, make the whole
 * event fail to parse.
 */
import { absentUnless } from '@common/fieldSchemas';
import { z } from 'zod';

const text = z.string().catch('');
const count = z.number().catch(0);

/**
 * Usage that is missing or malformed becomes undefined, so bad bookkeeping cannot cost the event
 * that carries it, such as the stop reason in a message_delta.
 */
const usageSchema = z
  .object({
    input_tokens: count,
    output_tokens: count,
    cache_creation_input_tokens: count,
    cache_read_input_tokens: count,
    server_tool_use: absentUnless(z.object({ web_search_requests: count, web_fetch_requests: count })),
  })
  .optional()
  .catch(undefined);

/**
 * Plain objects drop unlisted keys, but the web result blocks are loose: their payload is not
 * described here and has to survive into the finished content.
 */
const blockStartSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('text'), text }),
  z.object({ type: z.literal('tool_use'), id: z.string(), name: z.string() }),
  z.object({ type: z.literal('server_tool_use'), id: z.string(), name: z.string() }),
  z.looseObject({ type: z.enum(['web_search_tool_result', 'web_fetch_tool_result']), tool_use_id: z.string() }),
  z.object({ type: z.literal('thinking'), thinking: text, signature: text }),
  z.object({ type: z.literal('redacted_thinking'), data: text }),
]);

/**
 * No defaults here: a delta without its string fails to parse and is skipped whole.
 */
const blockDeltaSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('text_delta'), text: z.string() }),
  z.object({ type: z.literal('citations_delta'), citation: z.looseObject({}) }),
  z.object({ type: z.literal('input_json_delta'), partial_json: z.string() }),
  z.object({ type: z.literal('thinking_delta'), thinking: z.string() }),
  z.object({ type: z.literal('signature_delta'), signature: z.string() }),
]);

/**
 * Stands in for the whole error or for either field, so a garbled error event still parses and
 * ends the stream.
 */
const unnamedError = { type: 'error', message: 'The brain stream failed.' };

/** The events of the Messages stream that Pavu acts on. Anything else (pings, new kinds of block) does not parse. */
export const anthropicEventSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('message_start'), message: z.object({ usage: usageSchema }) }),
  z.object({ type: z.literal('content_block_start'), index: z.number(), content_block: blockStartSchema }),
  z.object({ type: z.literal('content_block_delta'), index: z.number(), delta: blockDeltaSchema }),
  z.object({
    type: z.literal('message_delta'),
    delta: z.object({ stop_reason: z.string().nullish() }).optional(),
    usage: usageSchema,
  }),
  z.object({ type: z.literal('message_stop') }),
  z.object({
    type: z.literal('error'),
    error: z
      .object({ type: z.string().catch(unnamedError.type), message: z.string().catch(unnamedError.message) })
      .catch(unnamedError),
  }),
]);

export type StreamUsage = z.infer<typeof usageSchema>;
export type BlockStart = z.infer<typeof blockStartSchema>;
export type BlockDelta = z.infer<typeof blockDeltaSchema>;
