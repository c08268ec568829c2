/*
 * Runs one tool of a connected app. The host first prepares the call, which yields either a
 * refusal or something to run; an outward call must then pass the turn's confirmation before it
 * starts.
 */
import { secondMs } from '@common/durations';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import { timeoutSignal } from '@main/shell/timing';
import type { ActionGate } from '../consent/actionGate';

const integrationToolTimeoutMs = 80 * secondMs;

/** A call of a connected app's tool: refused with a text for the brain, or ready to run. */
export type IntegrationCall =
  { refusal: string } | { isOutward: boolean; actionSummary: string; run(signal: AbortSignal): Promise<ToolResult> };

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

  // Noted after the refusal check but before consent, so a call that the user declines is still
  // recorded.
  host.recordToolUse(toolName);
  if (call.isOutward) {
    await host.actionGate.currentTurn.confirmOutward({ summary: call.actionSummary, content: [toolName, rawInput] });
  }
  // The time limit starts only here, so waiting for consent does not use it up.
  return call.run(timeoutSignal(integrationToolTimeoutMs));
}
