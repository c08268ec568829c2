import { redactedExcerpt, redactSecrets } from '@common/redactSecrets';
import { collapseWhitespace } from '@common/text';
import { type ToolUseBlock, toolUsesOf } from '../messages';
import type { BrainResponse } from '../modelClient';
import type { ToolResult } from '../tools/toolResult';

const toolCallsMaxCount = 40;
const toolCallInputMaxLength = 400;
const toolCallResultMaxLength = 300;
const loggedInputLength = 160;
const withheldInput = '[redacted]';

type ToolCallRecord = { name: string; input: string; result: string; isError?: true };

export type TurnStats = {
  rounds: number;
  inputTokens: number;
  cacheReadTokens: number;
  cacheWriteTokens: number;
  outputTokens: number;
  /** Every tool that the brain called, once each, also when the call did not run. */
  tools: string[];
  /** The first calls that ran. */
  toolCalls: ToolCallRecord[];
  /** Drawing beats that ran while a response was still streaming. */
  explainSteps: number;
  usedSmartModel: boolean;
  /** The words spoken before the first tools; null until a round asks for tools. */
  leadInWords: number | null;
};

export function emptyTurnStats(): TurnStats {
  return {
    rounds: 0,
    inputTokens: 0,
    cacheReadTokens: 0,
    cacheWriteTokens: 0,
    outputTokens: 0,
    tools: [],
    toolCalls: [],
    explainSteps: 0,
    usedSmartModel: false,
    leadInWords: null,
  };
}

export function countResponse(stats: TurnStats, { content, usage }: BrainResponse, beatCount: number): void {
  stats.rounds++;
  stats.inputTokens += usage?.inputTokens ?? 0;
  stats.cacheReadTokens += usage?.cacheReadInputTokens ?? 0;
  stats.cacheWriteTokens += usage?.cacheCreationInputTokens ?? 0;
  stats.outputTokens += usage?.outputTokens ?? 0;
  stats.explainSteps += beatCount;
  stats.tools = [...new Set([...stats.tools, ...toolUsesOf(content).map(({ name }) => name)])];
}

export function countToolCall(stats: TurnStats, call: ToolUseBlock, result: ToolResult): void {
  if (stats.toolCalls.length < toolCallsMaxCount) stats.toolCalls.push(describeToolCall(call, result));
}

function describeToolCall(call: ToolUseBlock, result: ToolResult): ToolCallRecord {
  return {
    name: call.name,
    input: result.isInputSecret ? withheldInput : describeToolInput(call, toolCallInputMaxLength),
    result: redactedExcerpt(collapseWhitespace(result.text), toolCallResultMaxLength),
    ...(result.isError && { isError: true }),
  };
}

/** For the log, before the call runs, when nobody knows yet whether text is bound for a password field. */
export function describeUpcomingCall(call: ToolUseBlock): string {
  return `${call.name} ${call.name === 'type_text' ? withheldInput : describeToolInput(call, loggedInputLength)}`;
}

/** Each text is redacted by itself too: JSON's escapes can hide a secret from the search. */
function describeToolInput({ input }: ToolUseBlock, maximumLength: number): string {
  const json = JSON.stringify(input, (_, value: unknown) => (typeof value === 'string' ? redactSecrets(value) : value));
  return redactedExcerpt(json, maximumLength);
}

export function describeResponse({ content, stopReason, usage }: BrainResponse, saidLength: number): string {
  const names = toolUsesOf(content).map(({ name }) => name);
  const summary = `${stopReason}, said ${saidLength} chars, tools [${names.join(', ')}]`;
  if (!usage) return summary;
  const inputTokens = usage.inputTokens + usage.cacheReadInputTokens + usage.cacheCreationInputTokens;
  return `${summary}, ${usage.outputTokens} out / ${inputTokens} in tokens`;
}
