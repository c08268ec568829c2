import { isRecord, tryParseJson } from '@common/json';
import { cutTo } from '@common/text';

export type TextBlock = { type: 'text'; text: string; citations?: unknown[] };
export type ImageBlock = { type: 'image'; source: { type: 'base64'; media_type: string; data: string } };
export type ToolUseBlock = { type: 'tool_use'; id: string; name: string; input: Record<string, unknown> };
export type ToolResultBlock = {
  type: 'tool_result';
  tool_use_id: string;
  content: (TextBlock | ImageBlock)[];
  is_error?: true;
};
type ThinkingBlock =
  { type: 'thinking'; thinking: string; signature: string } | { type: 'redacted_thinking'; data: string };
type ServerToolUseBlock = { type: 'server_tool_use'; id: string; name: string; input: Record<string, unknown> };
/** Kept whole, because the service wants it back exactly as it sent it. */
type ServerToolResultBlock = {
  type: 'web_search_tool_result' | 'web_fetch_tool_result';
  tool_use_id: string;
  [member: string]: unknown;
};

/** Every conversation is held in the form of the Anthropic Messages API, whichever brain answers. */
export type ContentBlock =
  TextBlock | ImageBlock | ToolUseBlock | ToolResultBlock | ThinkingBlock | ServerToolUseBlock | ServerToolResultBlock;

export type ConversationMessage = { role: 'user' | 'assistant'; content: ContentBlock[] };

export type EncodedImage = { base64Data: string; mimeType: string };

/** Stands in for an assistant message with nothing in it, which no brain accepts. */
export const silenceText = '…';

const maximumUnparseableLength = 200;

export function textBlock(text: string): TextBlock {
  return { type: 'text', text };
}

export function jpegImage(bytes: Buffer): EncodedImage {
  return { base64Data: bytes.toString('base64'), mimeType: 'image/jpeg' };
}

export function imageBlock({ base64Data, mimeType }: EncodedImage): ImageBlock {
  return { type: 'image', source: { type: 'base64', media_type: mimeType, data: base64Data } };
}

export function textMessage(role: ConversationMessage['role'], text: string): ConversationMessage {
  return { role, content: [textBlock(text)] };
}

export function textOf(content: readonly ContentBlock[]): string {
  return content.map((block) => (block.type === 'text' ? block.text : '')).join('');
}

export function toolUsesOf(content: readonly ContentBlock[]): ToolUseBlock[] {
  return content.filter((block) => block.type === 'tool_use');
}

export function isThinkingBlock(block: ContentBlock): block is ThinkingBlock {
  return block.type === 'thinking' || block.type === 'redacted_thinking';
}

/** Broken input is kept as a member no tool knows, so the tool refuses it and the request itself survives. */
export function parseToolInput(json: string): Record<string, unknown> {
  if (json === '') return {};
  const input = tryParseJson(json);
  return isRecord(input) ? input : { unparseable_arguments: cutTo(json, maximumUnparseableLength) };
}

const removedScreenshot = textBlock('[earlier screenshot removed]');

export function hasImage({ content }: ConversationMessage): boolean {
  return content
    .flatMap<ContentBlock>((block) => (block.type === 'tool_result' ? block.content : block))
    .some((block) => block.type === 'image');
}

export function withoutImages(content: readonly ContentBlock[]): ContentBlock[] {
  return content.map((block) => {
    if (block.type === 'image') return removedScreenshot;
    if (block.type !== 'tool_result') return block;
    return { ...block, content: block.content.map((part) => (part.type === 'image' ? removedScreenshot : part)) };
  });
}

export function withoutThinking(content: readonly ContentBlock[]): ContentBlock[] {
  return orSilence(content.filter((block) => !isThinkingBlock(block)));
}

/**
 * A reply in a form that the brain takes back. It refuses blank text, a call that gets no result, and thinking that
 * nothing follows, which is what a reply that ran out of room leaves.
 */
export function replyMessage(content: ContentBlock[], { wantsTools }: { wantsTools: boolean }): ConversationMessage {
  const kept = content.filter((block) =>
    block.type === 'text' ? block.text.trim() !== '' : wantsTools || block.type !== 'tool_use',
  );
  const end = kept.findLastIndex((block) => !isThinkingBlock(block)) + 1;
  return { role: 'assistant', content: orSilence(kept.slice(0, end)) };
}

function orSilence(content: ContentBlock[]): ContentBlock[] {
  return content.length > 0 ? content : [textBlock(silenceText)];
}
