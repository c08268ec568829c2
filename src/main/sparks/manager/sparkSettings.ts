import type { AgentSettingsChanges } from '@common/actions/sparksAction';
import { clamp } from '@common/numbers';
import type { AgentSettings } from '@common/sparks/agentSettings';

const shortestRuntimeMinutes = 5;
const longestRuntimeMinutes = 240;

export function withSettingsChanges(settings: AgentSettings, changes: AgentSettingsChanges): AgentSettings {
  const { maxRuntimeMinutes: minutes = settings.maxRuntimeMinutes } = changes;
  return {
    ...settings,
    ...changes,
    permissionDefaults: { ...settings.permissionDefaults, ...changes.permissionDefaults },
    maxRuntimeMinutes:
      minutes === null ? null : clamp(Math.round(minutes), shortestRuntimeMinutes, longestRuntimeMinutes),
  };
}
