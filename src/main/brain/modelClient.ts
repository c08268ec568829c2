import type { BrainId } from '@common/brain/brainState';
import type { BrainUsage } from '@common/brain/brainUsage';
import { type ContentBlock, type ConversationMessage, textMessage, textOf } from './messages';

export type BrainTier = 'fast' | 'smart';

export type BrainToolSchema = { name: string; description: string; input_schema: Record<string, unknown> };

/** A tool that the service runs itself (web search, web fetch), in the service's own wire form. */
export type ServerToolDefinition = { type: string; name: string; [option: string]: unknown };

export type StreamCallbacks = {
  onTextDelta?: (text: string) => void;
  /** `partialJSON` is all of the call's input so far, not only the newest piece. */
  onToolInputDelta?: (toolName: string, partialJSON: string) => void;
};

export type BrainRequest = StreamCallbacks & {
  system: string;
  messages: readonly ConversationMessage[];
  tools: readonly BrainToolSchema[];
  serverTools?: readonly ServerToolDefinition[];
  maxTokens: number;
  /** Picks the cloud's model class; an own key has one model and ignores it. */
  tier: BrainTier;
  /** "agent" for a spark, "background" for one-shot work; absent for spoken turns. */
  purpose?: 'agent' | 'background';
  turnId?: string;
  signal: AbortSignal;
};

export const knownStopReasons = [
  'end_turn',
  'tool_use',
  'max_tokens',
  'stop_sequence',
  'refusal',
  'pause_turn',
] as const;

export type StopReason = (typeof knownStopReasons)[number] | 'unknown';

export type BrainResponse = { content: ContentBlock[]; stopReason: StopReason; usage?: BrainUsage };

export interface ModelClient {
  readonly brainId: BrainId;
  /** The brain's name in log lines. */
  readonly label: string;
  /** Fails with a `BrainError` when the service does; an abort or a connection lost mid-answer passes through. */
  streamMessage(request: BrainRequest): Promise<BrainResponse>;
}

type Completion = { system: string; userText: string; maxTokens: number; signal: AbortSignal };

/** One question and one text answer, for work that nobody is waiting to hear. */
export async function completeText(client: ModelClient, { userText, ...request }: Completion): Promise<string> {
  const { content, stopReason } = await client.streamMessage({
    ...request,
    messages: [textMessage('user', userText)],
    tools: [],
    tier: 'fast',
    purpose: 'background',
  });
  if (stopReason === 'refusal') throw new Error('The brain declined to answer.');
  return textOf(content);
}
