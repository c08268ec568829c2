/*
 * Checks the requests that steer agents, open their files and set up the morning brief. An action
 * on one agent carries its `agentId`, while settings travel as changes derived from the full
 * settings schemas.
 */
import { z } from 'zod';
import { changesTo } from '../fieldSchemas';
import { agentPermissionsSchema, agentSettingsSchema } from '../sparks/agentSettings';
import { morningBriefSettingsSchema } from '../sparks/morningBrief';
import { action } from './action';

const agentId = z.string();

/**
 * `permissionDefaults` is swapped for its partial form, so a change can name one permission
 * without repeating the others. `setAgentPermissions` uses the full schema instead.
 */
const agentSettingsChanges = changesTo(
  agentSettingsSchema.extend({ permissionDefaults: agentPermissionsSchema.partial() }),
);
export type AgentSettingsChanges = z.infer<typeof agentSettingsChanges>;

export const sparksActionSchema = z.discriminatedUnion('type', [
  action('sendAgentMessage', { agentId, text: z.string() }),
  action('stopAgent', { agentId }),
  action('resumeAgent', { agentId }),
  action('deleteAgent', { agentId }),
  action('stopAllAgents'),
  action('setAgentPermissions', { agentId, permissions: agentPermissionsSchema }),
  action('markAgentSeen', { agentId }),
  action('setAgentSettings', { changes: agentSettingsChanges }),
  action('openAgentFile', { agentId, path: z.string() }),
  action('revealAgentFile', { agentId, path: z.string() }),
  action('setMorningBriefSettings', { changes: changesTo(morningBriefSettingsSchema) }),
  action('startMorningBrief'),
]);
export type SparksAction = z.infer<typeof sparksActionSchema>;
