import { z } from 'zod';

/** What a spark may do. */
export const agentPermissionsSchema = z.object({
  web: z.boolean(),
  workspaceFiles: z.boolean(),
  commands: z.boolean(),
  memoryRead: z.boolean(),
  memoryWrite: z.boolean(),
  integrations: z.boolean(),
  /** Actions of connected apps that send, post, delete or buy. */
  outwardActions: z.boolean(),
});
export type AgentPermissions = z.infer<typeof agentPermissionsSchema>;

export const defaultAgentPermissions: AgentPermissions = {
  web: true,
  workspaceFiles: true,
  commands: true,
  memoryRead: true,
  memoryWrite: false,
  integrations: true,
  outwardActions: false,
};

export const agentSettingsSchema = z.object({
  permissionDefaults: agentPermissionsSchema,
  /** `null` leaves the limit to the cloud's configuration. */
  maxRuntimeMinutes: z.number().nullable(),
  notifyOnDone: z.boolean(),
  notifyOnNeedsYou: z.boolean(),
  /** When off, a finished spark plays a chime instead. */
  speakSummaries: z.boolean(),
});
export type AgentSettings = z.infer<typeof agentSettingsSchema>;

export const defaultAgentSettings: AgentSettings = {
  permissionDefaults: defaultAgentPermissions,
  maxRuntimeMinutes: null,
  notifyOnDone: true,
  notifyOnNeedsYou: true,
  speakSummaries: true,
};
