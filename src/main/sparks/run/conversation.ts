import { type ContentBlock, type ConversationMessage, toolUsesOf, withoutThinking } from '@main/brain/messages';
import { type ToolResult, toolError, toolResultBlock } from '@main/brain/tools/toolResult';

const interrupted = toolError(
  'This did not finish: the spark was interrupted (Pavu restarted or it was stopped). Run it again if you still need it.',
);

export function answerResult(answer: string): ToolResult {
  return { text: `The user replied: ${answer}` };
}

/** The blocks join the last message when that is the user's, because the roles have to alternate. */
export function withUserBlocks(
  conversation: readonly ConversationMessage[],
  blocks: ContentBlock[],
): ConversationMessage[] {
  const last = conversation.at(-1);
  if (last?.role !== 'user') return [...conversation, { role: 'user', content: blocks }];
  return conversation.with(-1, { role: 'user', content: [...last.content, ...blocks] });
}

/**
 * Makes a saved conversation fit to be sent again. Thinking is signed over a system text that the new run writes
 * anew, so it goes; and every tool call of the last step gets a result: its answer (by tool-use id), or a note.
 */
export function repairConversation(
  saved: readonly ConversationMessage[],
  answers: ReadonlyMap<string, string>,
): ConversationMessage[] {
  const conversation = saved.map((message) =>
    message.role === 'assistant' ? { ...message, content: withoutThinking(message.content) } : message,
  );
  const stepIndex = conversation.findLastIndex(({ role }) => role === 'assistant');
  const toolUses = toolUsesOf(conversation[stepIndex]?.content ?? []);
  if (toolUses.length === 0) return conversation;

  const reply = conversation[stepIndex + 1]?.content ?? [];
  const results = toolUses.map(({ id }) => {
    const answer = answers.get(id);
    const kept = reply.find((block) => block.type === 'tool_result' && block.tool_use_id === id);
    return kept ?? toolResultBlock(id, answer === undefined ? interrupted : answerResult(answer));
  });
  const content = [...results, ...reply.filter(({ type }) => type !== 'tool_result')];
  return [...conversation.slice(0, stepIndex + 1), { role: 'user', content }];
}
