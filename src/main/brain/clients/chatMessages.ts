/*
 * Translates the conversation from content blocks into chat messages, with the system text first.
 * An assistant message maps to exactly one chat message, but a user message may become several,
 * because each tool result needs a message of its own. Blocks with no counterpart here, such as
 * thinking, are left out.
 */
import {
  type ContentBlock,
  type ConversationMessage,
  type ImageBlock,
  silenceText,
  type ToolResultBlock,
  textOf,
  toolUsesOf,
} from '../messages';

type ChatPart = { type: 'text'; text: string } | { type: 'image_url'; image_url: { url: string } };
type ChatToolCall = { id: string; type: 'function'; function: { name: string; arguments: string } };
type ChatMessage =
  | { role: 'system'; content: string }
  | { role: 'user'; content: ChatPart[] }
  | { role: 'assistant'; content: string | null; tool_calls?: ChatToolCall[] }
  | { role: 'tool'; tool_call_id: string; content: string };

/** The conversation in the form of OpenAI's Chat Completions. */
export function toChatMessages(system: string, messages: readonly ConversationMessage[]): ChatMessage[] {
  return [
    { role: 'system', content: system },
    ...messages.flatMap(({ role, content }) => (role === 'user' ? fromUser(content) : fromAssistant(content))),
  ];
}

function fromAssistant(content: ContentBlock[]): ChatMessage {
  const text = textOf(content);
  const calls = toolUsesOf(content).map(
    ({ id, name, input }): ChatToolCall => ({
      id,
      type: 'function',
      function: { name, arguments: JSON.stringify(input) },
    }),
  );
  // A message holding nothing but thinking has neither text nor calls left, so silenceText fills
  // it. Null content is used only next to tool calls.
  if (calls.length === 0) return { role: 'assistant', content: text || silenceText };
  return { role: 'assistant', content: text || null, tool_calls: calls };
}

/**
 * Tool messages go first because Chat Completions expects the results right after the assistant
 * message that made the calls. Text and images follow in a single user message, which is omitted
 * if it would be empty.
 */
function fromUser(content: ContentBlock[]): ChatMessage[] {
  const toolMessages = content.filter((block) => block.type === 'tool_result').map(toToolMessage);
  const parts = content.flatMap(toChatParts);
  return parts.length > 0 ? [...toolMessages, { role: 'user', content: parts }] : toolMessages;
}

function toToolMessage(result: ToolResultBlock): ChatMessage {
  const texts = result.content.filter((part) => part.type === 'text').map((part) => part.text);
  // A result made up only of images also reads '(no output)' here, and its images travel in the
  // user message.
  const text = texts.length > 0 ? texts.join('\n') : '(no output)';
  return { role: 'tool', tool_call_id: result.tool_use_id, content: result.is_error ? `Error: ${text}` : text };
}

function toChatParts(block: ContentBlock): ChatPart[] {
  if (block.type === 'text') return [{ type: 'text', text: block.text }];
  if (block.type === 'image') return [imageToChatPart(block)];
  if (block.type !== 'tool_result') return [];

  // A tool message cannot hold images, so they follow it as the user's.
  const images = block.content.filter((part) => part.type === 'image').map(imageToChatPart);
  // The caption carries the call's id, the only link left between the images and the tool call
  // they came from.
  return images.length > 0 ? [{ type: 'text', text: `screenshots returned by ${block.tool_use_id}:` }, ...images] : [];
}

function imageToChatPart({ source }: ImageBlock): ChatPart {
  return { type: 'image_url', image_url: { url: `data:${source.media_type};base64,${source.data}` } };
}
