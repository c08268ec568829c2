import { secondMs } from '@common/durations';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import type { ActionGate } from '@main/screen/consent/actionGate';
import { timeoutSignal } from '@main/shell/timing';

const integrationToolTimeoutMs = 80 * secondMs;

/** A call that failed on its way may still have been carried out. */
type CallResult = ToolResult & { isOutcomeUnknown?: boolean };

/** A call of a connected app's tool: refused with a text for the brain, or ready to run. */
export type IntegrationCall =
  { refusal: string } | { isOutward: boolean; actionSummary: string; run(signal: AbortSignal): Promise<CallResult> };

export interface IntegrationToolHost {
  readonly actionGate: ActionGate;
  recordToolUse(summary: string): void;
  prepareIntegrationCall(toolName: string, rawInput: unknown): IntegrationCall;
}

export async function runIntegrationTool(
  host: IntegrationToolHost,
  toolName: string,
  rawInput: unknown,
): Promise<ToolResult> {
  const call = host.prepareIntegrationCall(toolName, rawInput);
  if ('refusal' in call) return toolError(call.refusal);

  host.recordToolUse(toolName);
  const outward = { summary: call.actionSummary, content: [toolName, rawInput] };
  const allowance = call.isOutward ? await host.actionGate.currentTurn.confirmOutward(outward) : null;
  const { isOutcomeUnknown, ...result } = await call.run(timeoutSignal(integrationToolTimeoutMs));
  if (result.isError && !isOutcomeUnknown) allowance?.keepForRetry();
  return result;
}
