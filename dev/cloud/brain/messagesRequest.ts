/*
 * Describes the accepted bodies of a messages request and reduces one to the ask that scripted
 * answers are matched against. The schemas cover the shape of single blocks and messages;
 * askFromMessages adds the checks that span several blocks, then flattens each message to its
 * texts, calls and results. signatureAfter ties one request to the next: thinking that comes back
 * must carry the signature of the conversation before it.
 */
import { createHash } from 'node:crypto';
import { z } from 'zod';
import { type BrainAsk, buildAsk, invalidRequest, type PlainMessage } from './brainAsk';

const maximumCacheMarks = 4;

/**
 * Schemas extended from this one stay strict, so an unknown key in such a block is refused.
 */
const cacheable = z.strictObject({ cache_control: z.strictObject({ type: z.literal('ephemeral') }).optional() });
const record = z.record(z.string(), z.unknown());
export const toolName = z.string().regex(/^[\w-]{1,64}$/);

const text = cacheable.extend({
  type: z.literal('text'),
  text: z
    .string()
    .regex(/\S/, 'must not be blank')
    .refine((words) => words.isWellFormed(), 'has half a surrogate pair'),
  citations: z.array(record).optional(),
});
/**
 * An empty string passes as base64, so the minimum length is what refuses an image without data.
 */
const image = cacheable.extend({
  type: z.literal('image'),
  source: z.strictObject({
    type: z.literal('base64'),
    media_type: z.enum(['image/jpeg', 'image/png', 'image/gif', 'image/webp']),
    data: z.base64().min(1),
  }),
});
const userBlock = z.discriminatedUnion('type', [
  text,
  image,
  cacheable.extend({
    type: z.literal('tool_result'),
    tool_use_id: z.string(),
    content: z.array(z.discriminatedUnion('type', [text, image])),
    is_error: z.boolean().optional(),
  }),
]);
/**
 * Neither kind of thinking accepts a cache mark. The results of the web tools are loose, so
 * members not listed here pass through unchecked.
 */
const assistantBlock = z.discriminatedUnion('type', [
  text,
  cacheable.extend({ type: z.enum(['tool_use', 'server_tool_use']), id: z.string(), name: toolName, input: record }),
  z.strictObject({ type: z.literal('thinking'), thinking: z.string(), signature: z.string() }),
  z.strictObject({ type: z.literal('redacted_thinking'), data: z.string() }),
  z.looseObject({ type: z.enum(['web_search_tool_result', 'web_fetch_tool_result']), tool_use_id: z.string() }),
]);
const message = z.discriminatedUnion('role', [
  z.strictObject({ role: z.literal('user'), content: z.array(userBlock).min(1) }),
  z.strictObject({ role: z.literal('assistant'), content: z.array(assistantBlock).min(1) }),
]);
const tool = z.union([
  cacheable.extend({
    name: toolName,
    description: z.string(),
    input_schema: z.looseObject({ type: z.literal('object') }),
    eager_input_streaming: z.boolean().optional(),
  }),
  z.looseObject({ type: z.string().regex(/^web_(search|fetch)_\d{8}$/), name: toolName }),
]);

const messagesBody = z.strictObject({
  system: z.array(text).min(1),
  messages: z.array(message).min(1),
  max_tokens: z.int().positive(),
  tools: z.array(tool).min(1).optional(),
});

export const cloudMessagesBody = messagesBody.extend({
  tier: z.enum(['fast', 'smart']),
  purpose: z.enum(['agent', 'background']).optional(),
  turnId: z.string().min(1).optional(),
});

export const anthropicMessagesBody = messagesBody.extend({
  model: z.string().min(1),
  stream: z.literal(true),
  thinking: z.strictObject({ type: z.enum(['adaptive', 'disabled', 'between_tools']) }).optional(),
  output_config: z.strictObject({ effort: z.string() }).optional(),
});

type Message = z.infer<typeof message>;
type MessagesBody = z.infer<typeof messagesBody> & Pick<BrainAsk, 'tier' | 'purpose' | 'turnId'>;

export function askFromMessages(body: MessagesBody): BrainAsk {
  // Finds marks anywhere in the body, tools included: five marks split the JSON into six pieces,
  // which counts as five and is refused. Text that merely quotes the key isn't counted, because
  // its quotation marks are escaped in the JSON.
  const cacheMarkCount = JSON.stringify(body).split('"cache_control":{').length - 1;
  if (cacheMarkCount > maximumCacheMarks) throw invalidRequest(`At most ${maximumCacheMarks} cache marks are allowed`);
  checkBlocks(body);

  const { tier, purpose, turnId } = body;
  const system = body.system.map((block) => block.text).join('');
  const toolNames = body.tools?.map(({ name }) => name) ?? [];
  return buildAsk(body.messages.map(toPlainMessage), { system, toolNames, tier, purpose, turnId, body });
}

/** The signature of thinking that follows these instructions and messages. */
export function signatureAfter({ system, messages }: Pick<MessagesBody, 'system' | 'messages'>): string {
  // Leaving the cache marks out of the hash means that moving a mark between requests doesn't
  // invalidate earlier thinking.
  const unmarked = JSON.stringify([system, messages], (key, value: unknown) =>
    key === 'cache_control' ? undefined : value,
  );
  return createHash('sha256').update(unmarked).digest('base64');
}

function checkBlocks({ system, messages }: MessagesBody): void {
  messages.forEach(({ content }, index) => {
    if (content.at(-1)?.type === 'thinking') throw invalidRequest(`Message ${index} must not end with thinking`);
    content.forEach((block, position) => {
      // The signature covers the system text and the messages before this one, but no block of
      // this message. For message 3 that is messages 0 to 2, and a change to any of them fails the
      // check.
      if (
        block.type === 'thinking' &&
        block.signature !== signatureAfter({ system, messages: messages.slice(0, index) })
      ) {
        throw invalidRequest(`The conversation before the thinking in message ${index} has been edited`);
      }
      // Looking one block back is enough: result, result, text passes, while text, result fails at
      // position 1.
      if (block.type === 'tool_result' && position > 0 && content[position - 1]?.type !== 'tool_result') {
        throw invalidRequest(`The tool results of message ${index} must come first`);
      }
    });
  });
}

function toPlainMessage({ role, content }: Message): PlainMessage {
  const plain: PlainMessage = { role, texts: [], calls: [], results: [] };
  // Images, thinking and server_tool_use blocks leave no trace in the plain message.
  for (const block of content) {
    if (block.type === 'text') plain.texts.push(block.text);
    if (block.type === 'tool_use') plain.calls.push({ id: block.id, name: block.name });
    if (block.type === 'tool_result') {
      // Pictures in a result are skipped, so a result that holds only a picture gets an empty
      // text.
      const text = block.content.flatMap((part) => (part.type === 'text' ? part.text : [])).join('\n');
      plain.results.push({ id: block.tool_use_id, text, isError: block.is_error ?? false });
    }
  }
  return plain;
}
