/*
 * Presents the usable apps and tools to a brain, as names for its prompt and as schemas it can
 * call. All of it is read from the manager at the time of the call, so a tool offered earlier is
 * no longer found once its app is disconnected. Where an app has several accounts, the schema
 * gains an argument for the choice, which checkIntegrationCall later takes out again.
 */
import { integrationName } from '@common/integrations/integrationCatalog';
import { isRecord } from '@common/json';
import type { BrainToolSchema } from '@main/brain/modelClient';
import { accountArgumentName, describeAccounts } from './accountChoice';
import connectedAppsPrompt from './connectedApps.md?raw';
import { integrationManager } from './integrationManager';
import type { IntegrationTool } from './integrationsApi';

/** The usable apps as a brain is told of them, with their accounts where there is a choice. */
export function connectedIntegrationNames(): string[] {
  return integrationManager.usableIntegrationIds.map((id) => {
    const accounts = integrationManager.accountsOf(id);
    // A single account needs no mention. With two, the name is followed by "(2 accounts: …)" and
    // their descriptions.
    const choice = accounts.length > 1 ? ` (${accounts.length} accounts: ${describeAccounts(accounts)})` : '';
    return integrationName(id) + choice;
  });
}

export function integrationsPromptAddendum(connectedApps: string[]): string {
  // Through a function, since a label may hold a "$" that `replace` would read as a pattern.
  return `\n\n${connectedAppsPrompt.trim().replace('{connectedApps}', () => connectedApps.join(', '))}`;
}

export function buildIntegrationToolSchemas(offer: {
  surface: 'voice' | 'spark';
  allowOutward: boolean;
}): BrainToolSchema[] {
  // A tool has to pass both conditions. One without `isVoice` is kept from the voice surface even
  // if outward calls are allowed, and an outward one is kept from either surface when they aren't.
  return integrationManager.usableTools
    .filter(({ isVoice, isOutward }) => (isVoice || offer.surface !== 'voice') && (!isOutward || offer.allowOutward))
    .map((tool) => ({
      name: tool.slug,
      description: `${integrationName(tool.integrationId)}: ${tool.description}`,
      input_schema: withAccountArgument(tool),
    }));
}

export function findIntegrationTool(toolName: string): IntegrationTool | null {
  return integrationManager.usableTools.find(({ slug }) => slug === toolName) ?? null;
}

export function isIntegrationTool(toolName: string): boolean {
  return findIntegrationTool(toolName) !== null;
}

function withAccountArgument({ integrationId, inputSchema }: IntegrationTool): Record<string, unknown> {
  const accounts = integrationManager.accountsOf(integrationId);
  // The same threshold as in `checkIntegrationCall`, which insists on an account only when there
  // is more than one.
  if (accounts.length < 2) return inputSchema;

  // Accounts are offered by label, or by id where the label is null or empty. The set drops
  // repeats, since the values of an enum should be unique.
  const account = {
    type: 'string',
    enum: [...new Set(accounts.map(({ id, label }) => label || id))],
    description: `Which ${integrationName(integrationId)} account to use: ${describeAccounts(accounts)}. Pick it from what the user said or from the context (work places and work requests take the work account). When it is unclear, ask once.`,
  };
  // The schema comes from the cloud as a plain record, so either field may be missing or of
  // another type and then counts as empty. A new object is built because the manager keeps the
  // tool and its schema for later calls.
  const { properties, required } = inputSchema;
  return {
    ...inputSchema,
    properties: { ...(isRecord(properties) && properties), [accountArgumentName]: account },
    required: [...new Set([...(Array.isArray(required) ? required : []), accountArgumentName])],
  };
}
