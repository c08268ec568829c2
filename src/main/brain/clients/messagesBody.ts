import { type ConversationMessage, textBlock } from '../messages';
import type { BrainRequest, BrainToolSchema } from '../modelClient';

const cacheMark = { cache_control: { type: 'ephemeral' } };

/** What the cloud's and Anthropic's request bodies have in common. */
export function buildMessagesBody(request: BrainRequest) {
  const cached = withPromptCaching(request.messages, request.tools);
  const tools = [...cached.tools, ...(request.serverTools ?? [])];
  return {
    system: markLast([textBlock(request.system)]),
    messages: cached.messages,
    max_tokens: request.maxTokens,
    ...(tools.length > 0 && { tools }),
  };
}

/** Marks copies: the API allows few marks, so none may stay behind in the caller's conversation. */
function withPromptCaching(messages: readonly ConversationMessage[], tools: readonly BrainToolSchema[]) {
  return {
    messages: messages.map((message, index) =>
      index === messages.length - 1 ? { ...message, content: markLast(message.content) } : message,
    ),
    tools: markLast(tools),
  };
}

function markLast<Item extends object>(items: readonly Item[]): Item[] {
  return items.map((item, index) => (index === items.length - 1 ? { ...item, ...cacheMark } : item));
}
