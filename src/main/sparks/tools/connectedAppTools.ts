import { uncapitalize } from '@common/text';
import type { BrainToolSchema } from '@main/brain/modelClient';
import type { ToolResult } from '@main/brain/tools/toolResult';
import { type AgentToolContext, type AgentToolResult, refusal } from './agentTool';

type AppResult = ToolResult & { stepTitle: string; stepDetail?: string };
type AllowedCall = { isAllowed: true; isOutward: boolean; actionSummary: string };

/** What a spark needs of the user's connected apps. */
export interface SparkApps {
  connectedIntegrationNames(): string[];
  buildIntegrationToolSchemas(options: { surface: 'spark'; allowOutward: boolean }): BrainToolSchema[];
  findIntegrationTool(name: string): { integrationId: string } | null;
  checkIntegrationCall(name: string, rawInput: unknown): AllowedCall | { isAllowed: false; result: AppResult };
  runCheckedIntegrationCall(check: AllowedCall, signal: AbortSignal): Promise<AppResult>;
}

export async function runIntegrationAgentTool(
  { apps, permissions, signal }: AgentToolContext,
  name: string,
  rawInput: unknown,
): Promise<AgentToolResult> {
  if (!permissions.integrations) {
    return refusal(
      `You don't have permission to use connected apps right now. If the task needs it, ask the user with ask_user to turn on "Use connected apps".`,
      `Not allowed: ${name}`,
      'integration',
    );
  }
  const check = apps.checkIntegrationCall(name, rawInput);
  if (!check.isAllowed) return { ...check.result, stepKind: 'integration' };
  if (check.isOutward && !permissions.outwardActions) {
    return refusal(
      `This would ${uncapitalize(check.actionSummary)}, an outward action you don't have permission for. Ask the user with ask_user to turn on outward actions, or leave it as a draft.`,
      `Needs outward actions: ${check.actionSummary}`,
      'integration',
    );
  }
  return { ...(await apps.runCheckedIntegrationCall(check, signal)), stepKind: 'integration' };
}
