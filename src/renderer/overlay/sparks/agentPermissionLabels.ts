/*
 * Supplies the agent permissions as a list of keys and the texts to show for each. The keys are
 * read from the schema at run time, so a permission added there joins the list by itself.
 */
import { type AgentPermissions, agentPermissionsSchema } from '@common/sparks/agentSettings';

export const agentPermissionKeys = agentPermissionsSchema.keyof().options;

/**
 * Typed over the keys of `AgentPermissions`, so a permission without a title and a hint does not
 * compile.
 */
export const agentPermissionLabels: Record<keyof AgentPermissions, { title: string; hint: string }> = {
  web: { title: 'Search and read the web', hint: 'Web search and reading pages' },
  workspaceFiles: { title: 'Workspace files', hint: 'Create and read files in its own folder in ~/Pavu/Agents' },
  commands: { title: 'Run commands', hint: 'They run as you, and risky ones ask first' },
  memoryRead: { title: 'Use what Pavu remembers', hint: 'Recall facts and past moments for context' },
  memoryWrite: { title: 'Save to memory', hint: 'Remember new facts it learns about you' },
  integrations: { title: 'Use connected apps', hint: 'Read and work in the apps you connected in Integrations' },
  outwardActions: { title: 'Outward actions', hint: 'Sending, posting, inviting, deleting or buying anything' },
};
