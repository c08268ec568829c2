/*
 * Takes a tool call from its raw arguments to a finished result in two steps. The check finds the
 * tool, splits the account argument from the tool's own input and settles which account acts; it
 * yields either a refusal, already shaped as a result, or a call that is ready to run. Checking
 * doesn't execute the tool, so the caller can ask the user in between, with the summary the check
 * prepared. The run then works from what was checked and doesn't look up the tool or account
 * again.
 */
import { integrationName } from '@common/integrations/integrationCatalog';
import type { IntegrationAccount } from '@common/integrations/integrationsState';
import { isRecord } from '@common/json';
import { cutTo } from '@common/text';
import type { ToolResult } from '@main/brain/tools/toolResult';
import { accountArgumentName, describeAccount, describeAccounts, resolveAccount } from './accountChoice';
import { describeCall } from './describeCall';
import { integrationManager } from './integrationManager';
import type { IntegrationTool } from './integrationsApi';
import { findIntegrationTool } from './integrationTools';

const maximumResultCharacters = 24_000;
const outwardDetailLength = 2000;
const readingDetailLength = 4000;

/** A spark shows the step's title and detail in its timeline. */
type IntegrationResult = ToolResult & { stepTitle: string; stepDetail?: string; isOutcomeUnknown?: boolean };

export interface AllowedIntegrationCall {
  isAllowed: true;
  tool: IntegrationTool;
  input: Record<string, unknown>;
  /** The caller must have the user's yes before it runs the call. */
  isOutward: boolean;
  actionSummary: string;
  account: IntegrationAccount | null;
}

type IntegrationCallCheck = AllowedIntegrationCall | { isAllowed: false; result: IntegrationResult };

export function checkIntegrationCall(toolName: string, rawInput: unknown): IntegrationCallCheck {
  const tool = findIntegrationTool(toolName);
  if (!tool) {
    const unavailable = `${toolName} isn't available`;
    return refusal(unavailable, `${unavailable}: its app isn't connected (Settings → Integrations).`);
  }
  // Null or undefined arguments count as an empty object, so a tool that needs no input can be
  // called without any. Other values, such as 0 or an empty string, are kept as they are for the
  // check below.
  const sent = rawInput ?? {};
  if (!isRecord(sent)) {
    return refusal(`Invalid ${toolName} call`, `Invalid arguments for ${toolName}: expected an object.`);
  }

  // The account argument belongs to this app and not to the tool's own schema, so it is taken out
  // here. The chosen account travels separately, by its id.
  const { [accountArgumentName]: named, ...input } = sent;
  const choices = integrationManager.accountsOf(tool.integrationId);
  const account = resolveAccount(choices, named);
  // Only a real choice can block the call: with two or more accounts a wrong pick would act under
  // the wrong identity. With one account or none the call goes on, even if `account` is null.
  if (choices.length > 1 && !account) return unclearAccount(integrationName(tool.integrationId), choices, named);

  const sender = account && choices.length > 1 ? ` · as ${describeAccount(account)}` : '';
  const actionSummary = describeCall(tool, input) + sender;
  return { isAllowed: true, tool, input, isOutward: tool.isOutward, actionSummary, account };
}

/** Never fails: a call that did not work is a result marked as an error. */
export async function runCheckedIntegrationCall(
  { tool, input, isOutward, actionSummary, account }: AllowedIntegrationCall,
  signal?: AbortSignal,
): Promise<IntegrationResult> {
  const startedAt = Date.now();
  // `execute` turns its failures into an unsuccessful answer, which is why no catch is needed
  // here.
  const { isSuccessful, text, isOutcomeUnknown } = await integrationManager.execute(tool, input, signal, account?.id);
  console.log(`🔌 ${tool.slug} ${isSuccessful ? 'ok' : 'failed'} in ${Date.now() - startedAt}ms`);

  // The mark is added after the cut, so the returned text may exceed the limit by the mark's
  // length. A text of exactly 24,000 characters gets no mark, one of 24,001 does.
  const cutMark = text.length > maximumResultCharacters ? `\n… (cut at ${maximumResultCharacters} characters)` : '';
  return {
    text: cutTo(text, maximumResultCharacters) + cutMark,
    stepTitle: `${integrationName(tool.integrationId)}: ${tool.name}${isSuccessful ? '' : ' failed'}`,
    stepDetail: isOutward
      ? `${actionSummary}\n\n${cutTo(text, outwardDetailLength)}`
      : cutTo(text, readingDetailLength),
    ...(!isSuccessful && { isError: true, isOutcomeUnknown }),
  };
}

function unclearAccount(appName: string, choices: IntegrationAccount[], named: unknown): IntegrationCallCheck {
  // A name that is blank or not a string counts as not given, so the reply asks for one instead of
  // quoting it.
  const problem = typeof named === 'string' && named.trim() ? `"${named}" doesn't match one.` : 'Say which one.';
  return refusal(
    `Which ${appName} account?`,
    `${appName} is connected to ${choices.length} accounts: ${describeAccounts(choices)}. ${problem} Pass \`${accountArgumentName}\` with the account's address or role. If neither the user nor the context tells which, ask the user once.`,
  );
}

function refusal(stepTitle: string, text: string): IntegrationCallCheck {
  return { isAllowed: false, result: { text, isError: true, stepTitle } };
}
