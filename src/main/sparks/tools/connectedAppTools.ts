/*
 * Runs a connected-app call for a spark behind two permissions. Connected apps must be allowed
 * before the input is even checked, and an outward call needs the second permission on top.
 * Refusals and results alike are labelled as integration steps.
 */
import { uncapitalize } from '@common/text';
import { checkIntegrationCall, runCheckedIntegrationCall } from '@main/integrations/integrationCalls';
import { type AgentToolContext, type AgentToolResult, refusal } from './agentTool';

export async function runIntegrationAgentTool(
  { permissions, signal }: AgentToolContext,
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
  const check = checkIntegrationCall(name, rawInput);
  if (!check.isAllowed) return { ...check.result, stepKind: 'integration' };
  // This has to follow the check, which tells whether the call is outward and supplies the
  // summary, lower-cased at its start to fit in mid-sentence.
  if (check.isOutward && !permissions.outwardActions) {
    return refusal(
      `This would ${uncapitalize(check.actionSummary)}, an outward action you don't have permission for. Ask the user with ask_user to turn on outward actions, or leave it as a draft.`,
      `Needs outward actions: ${check.actionSummary}`,
      'integration',
    );
  }
  return { ...(await runCheckedIntegrationCall(check, signal)), stepKind: 'integration' };
}
