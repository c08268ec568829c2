import {
  type ConversationMessage,
  hasImage,
  isThinkingBlock,
  textMessage,
  withoutImages,
  withoutThinking,
} from '../messages';

const maximumRememberedTurns = 12;

/** For when the system text and the tools change within a turn, since the signatures covered the old ones. */
export function dropThinking(turn: ConversationMessage[]): ConversationMessage[] {
  return turn.map(({ role, content }) => ({ role, content: withoutThinking(content) }));
}

/**
 * Stale screenshots would make each request of a turn larger than the last. A turn with thinking has to keep them:
 * a thinking block's signature covers all that came before it, and the brain refuses an edited conversation.
 */
export function keepOnlyLatestScreenshots(turn: ConversationMessage[]): ConversationMessage[] {
  if (turn.some(({ content }) => content.some(isThinkingBlock))) return turn;
  const latest = turn.findLastIndex(hasImage);
  return turn.map((message, index) =>
    index < latest ? { ...message, content: withoutImages(message.content) } : message,
  );
}

/** A finished turn as later turns see it: the bare words of the user, and no screenshots or thinking. */
export function finishTurn(turn: ConversationMessage[], userText: string): ConversationMessage[] {
  const replies = turn
    .slice(1)
    .map(({ role, content }) => ({ role, content: withoutThinking(withoutImages(content)) }));
  return [textMessage('user', userText), ...replies];
}

/** Of a turn that broke off, only what the user heard is kept: its tool calls may never have got their results. */
export function interruptedTurn(userText: string, spokenText: string): ConversationMessage[] {
  const heard = spokenText.trim();
  return heard ? [textMessage('user', userText), textMessage('assistant', `${heard} [interrupted]`)] : [];
}

export function keepRecentTurns(conversation: ConversationMessage[]): ConversationMessage[] {
  const turnStarts = conversation.flatMap((message, index) => (isTurnStart(message) ? index : []));
  return conversation.slice(turnStarts.at(-maximumRememberedTurns) ?? 0);
}

function isTurnStart({ role, content }: ConversationMessage): boolean {
  return role === 'user' && !content.some((block) => block.type === 'tool_result');
}
