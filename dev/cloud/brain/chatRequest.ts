/*
 * Checks a chat request body and turns it into the BrainAsk that the scripted answers read.
 * chatBody sets the shape, and askFromChat expects a body that has already passed it. Each message
 * goes through toPlainMessage, then neighbours that answer the same tool calls are joined before
 * buildAsk gets them.
 */
import { z } from 'zod';
import { type BrainAsk, buildAsk, type PlainMessage } from './brainAsk';
import { toolName } from './messagesRequest';

/**
 * Images must come inline as base64. The subtype is matched by \w+, so image/png passes and
 * image/svg+xml does not.
 */
const userPart = z.discriminatedUnion('type', [
  z.strictObject({ type: z.literal('text'), text: z.string() }),
  z.strictObject({
    type: z.literal('image_url'),
    image_url: z.strictObject({ url: z.string().regex(/^data:image\/\w+;base64,./) }),
  }),
]);
const toolCall = z.strictObject({
  id: z.string().min(1),
  type: z.literal('function'),
  function: z.strictObject({ name: toolName, arguments: z.string() }),
});
const message = z.discriminatedUnion('role', [
  z.strictObject({ role: z.literal('user'), content: z.array(userPart).min(1) }),
  z.strictObject({ role: z.literal('tool'), tool_call_id: z.string(), content: z.string() }),
  z
    .strictObject({
      role: z.literal('assistant'),
      content: z.string().nullable(),
      tool_calls: z.array(toolCall).min(1).optional(),
    })
    .refine(({ content, tool_calls }) => content !== null || tool_calls, 'needs content or tool calls'),
]);
const tool = z.strictObject({
  type: z.literal('function'),
  function: z.strictObject({
    name: toolName,
    description: z.string(),
    parameters: z.looseObject({ type: z.literal('object') }),
  }),
});

/**
 * The tuple demands one system message at the front. The messages after it have no system role to
 * choose, so a second one is rejected.
 */
export const chatBody = z.strictObject({
  model: z.string().min(1),
  stream: z.literal(true),
  messages: z.tuple([z.strictObject({ role: z.literal('system'), content: z.string() })], message),
  max_completion_tokens: z.int().positive(),
  tools: z.array(tool).min(1).optional(),
  reasoning_effort: z.enum(['none', 'low', 'medium', 'high']).optional(),
});

export function askFromChat(body: z.infer<typeof chatBody>): BrainAsk {
  const [system, ...chat] = body.messages;
  const messages: PlainMessage[] = [];
  for (const next of chat.map(toPlainMessage)) {
    // Tool messages, and the user message that brings their images, are one answer to the calls before them.
    const last = messages.at(-1);
    // Two tool messages and then a user message saying "look" become one entry with two results
    // and the text "look". Once that entry has text, the next user message starts an entry of its
    // own.
    if (next.role === 'user' && last?.results.length && last.texts.length === 0) {
      last.results.push(...next.results);
      last.texts = next.texts;
    } else {
      messages.push(next);
    }
  }
  const toolNames = body.tools?.map((offered) => offered.function.name) ?? [];
  return buildAsk(messages, { system: system.content, toolNames, body });
}

function toPlainMessage(chat: z.infer<typeof message>): PlainMessage {
  switch (chat.role) {
    case 'user': {
      // Image parts are dropped here, so a message of images alone ends up with no texts.
      const texts = chat.content.flatMap((part) => (part.type === 'text' ? part.text : []));
      return { role: 'user', texts, calls: [], results: [] };
    }
    case 'tool': {
      // The message carries no error flag, so failure is read from the exact, case-sensitive
      // prefix "Error: ".
      const result = { id: chat.tool_call_id, text: chat.content, isError: chat.content.startsWith('Error: ') };
      return { role: 'user', texts: [], calls: [], results: [result] };
    }
    case 'assistant': {
      const calls = chat.tool_calls?.map((call) => ({ id: call.id, name: call.function.name })) ?? [];
      return { role: 'assistant', texts: chat.content ? [chat.content] : [], calls, results: [] };
    }
  }
}
