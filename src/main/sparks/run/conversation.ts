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
 * The searches and fetches that the brain's service has begun and not answered: it paused, ran out of room, or waits
 * for Pavu's tools first. It refuses a conversation in which the user speaks after one of them.
 */
export function openServerCalls(blocks: readonly ContentBlock[]): ContentBlock[] {
  const answeredIds = new Set(blocks.flatMap((block) => ('tool_use_id' in block ? block.tool_use_id : [])));
  return blocks.filter((block) => block.type === 'server_tool_use' && !answeredIds.has(block.id));
}

/**
 * Makes a saved conversation fit to be sent again. Thinking is signed over a system text that the new run writes
 * anew, so it goes, as do the service's open calls; and every tool call of the last step gets a result: its answer
 * (by tool-use id), or a note.
 */
export function repairConversation(
  saved: readonly ConversationMessage[],
  answers: ReadonlyMap<string, string>,
): ConversationMessage[] {
  const openCalls = openServerCalls(saved.flatMap(({ content }) => content));
  const conversation = saved.map(({ role, content }) => ({
    role,
    content: role === 'assistant' ? withoutThinking(content.filter((block) => !openCalls.includes(block))) : content,
  }));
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
