/*
 * Sends the integration requests to the cloud and checks each answer that is read against a
 * schema. List entries that don't fit are left out one by one, so a single odd app or tool doesn't
 * cost the whole list. The functions keep no state and catch nothing: timeouts, aborts and
 * refusals reach the caller, and the manager decides what they mean.
 */
import { secondMs } from '@common/durations';
import { falseUnlessTrue, textOrNull, validItems } from '@common/fieldSchemas';
import { type IntegrationId, integrationIds } from '@common/integrations/integrationCatalog';
import type { IntegrationAccount } from '@common/integrations/integrationsState';
import { cloudJSONRequest, cloudWrite } from '@main/shell/cloud/cloudRequest';
import { pathSegment } from '@main/shell/pathSegment';
import { z } from 'zod';

const toolListTimeoutMs = 30 * secondMs;
const executionTimeoutMs = 75 * secondMs;

/**
 * A tool that breaks a rule here is missing from the list, while an absent description or
 * `isOutward` is filled in.
 */
const integrationToolSchema = z.object({
  /** The tool's name for the brain. One that a brain's API refuses would fail every request. */
  slug: z.string().regex(/^[\w-]{1,64}$/),
  integrationId: z.enum(integrationIds),
  name: z.string(),
  description: z.string().default(''),
  inputSchema: z.record(z.string(), z.unknown()),
  /** The spoken brain is offered it too, not only the sparks. */
  isVoice: falseUnlessTrue,
  /** It sends, posts, invites or deletes: it reaches other people and can't be undone. */
  isOutward: z.boolean().default(false),
});
export type IntegrationTool = z.infer<typeof integrationToolSchema>;

/**
 * The literal status works as a filter: an app that is "pending" doesn't fit and is dropped, so
 * what remains is connected.
 */
const connectedAppSchema = z.object({
  id: z.enum(integrationIds),
  status: z.literal('connected'),
  accounts: validItems(z.object({ id: z.string(), label: textOrNull })),
  // Older answers name a single account.
  connectedAccountId: textOrNull,
  accountLabel: textOrNull,
});

const appsAnswer = z.object({ items: z.array(z.unknown()).pipe(validItems(connectedAppSchema)) });
const toolsAnswer = z.object({ tools: validItems(integrationToolSchema) });
const connectAnswer = z.object({ redirectUrl: z.string(), connectedAccountId: z.string() });
const statusAnswer = z.object({ status: z.string() });
/**
 * `successful` being false is a regular answer about the tool and doesn't throw, unlike a failed
 * request.
 */
const executionAnswer = z.object({ successful: z.boolean(), data: z.unknown().optional(), error: textOrNull });

/**
 * Accounts come without a role, since roles are kept on this computer and added by the manager's
 * `accountsOf`.
 */
export type Connections = Map<IntegrationId, Omit<IntegrationAccount, 'role'>[]>;

export async function fetchConnections(signal: AbortSignal): Promise<Connections> {
  const { items } = await cloudJSONRequest('/integrations', appsAnswer, { signal });
  // The single account of older answers counts only when the list is empty. So id "old" with label
  // "a@home" becomes a list of one, and an app that names no account keeps an empty list but still
  // has its entry.
  return new Map(
    items.map(({ id, accounts, connectedAccountId, accountLabel }) => [
      id,
      accounts.length === 0 && connectedAccountId ? [{ id: connectedAccountId, label: accountLabel }] : accounts,
    ]),
  );
}

export async function fetchTools(signal: AbortSignal): Promise<IntegrationTool[]> {
  return (await cloudJSONRequest('/integrations/tools', toolsAnswer, { timeoutMs: toolListTimeoutMs, signal })).tools;
}

/**
 * The answer only begins a sign-in: it holds the address to open and the account's id. Whether the
 * user finished is learned from `fetchConnectionStatus`.
 */
export function startConnection(integrationId: IntegrationId, signal: AbortSignal) {
  return cloudJSONRequest(`/integrations/${integrationId}/connect`, connectAnswer, {
    method: 'POST',
    body: {},
    signal,
  });
}

export async function fetchConnectionStatus(accountId: string, signal: AbortSignal): Promise<string> {
  const path = `/integrations/connections/${pathSegment(accountId)}`;
  return (await cloudJSONRequest(path, statusAnswer, { signal })).status;
}

/** Without an account, the whole app. */
export async function removeConnection(integrationId: IntegrationId, accountId?: string): Promise<void> {
  // Compared with undefined and not tested for truth, so an empty id can't turn the removal of one
  // account into that of the whole app.
  const account = accountId === undefined ? '' : `/accounts/${pathSegment(accountId)}`;
  await cloudWrite(`/integrations/${integrationId}${account}`, { method: 'DELETE' });
}

export function executeTool(body: { tool: string; arguments: object; account?: string }, signal?: AbortSignal) {
  // Running a tool may take 75 seconds, well beyond the 30 for the tool list. The caller's signal
  // can end the wait sooner.
  const options = { method: 'POST', body, timeoutMs: executionTimeoutMs, signal } as const;
  return cloudJSONRequest('/integrations/tools/execute', executionAnswer, options);
}
