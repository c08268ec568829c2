/*
 * Turns the configuration from the cloud, in which members may be absent, into a complete cloud
 * state. Gaps are filled from `emptyCloudState` or with a fixed fallback, so readers of the state
 * need not know what the cloud left out. The app's own version comes in as an argument and is
 * compared with the minimum to decide whether an update is required.
 */
import { isIntegrationId } from '@common/integrations/integrationCatalog';
import { type CloudState, emptyCloudState } from '@common/shell/cloudState';
import type { DesktopConfig } from '@common/shell/desktopConfig';

export function cloudStateFromConfig(config: DesktopConfig | null, appVersion: string): CloudState {
  // This is the shared object itself and not a copy, so callers must not change it.
  if (!config) return emptyCloudState;
  const { meetings, byok, minimumAppVersion } = config;
  const defaults = emptyCloudState;
  return {
    hasConfig: true,
    featureFlags: overlaid(defaults.featureFlags, config.featureFlags),
    agentsConfig: overlaid(defaults.agentsConfig, config.agents),
    availableIntegrationIds: config.integrations?.available?.filter(isIntegrationId) ?? [],
    meetingsConfig: {
      isEnabled: Boolean(meetings?.enabled && meetings.isConfigured),
      maxRecordingMinutes: meetings?.maxRecordingMinutes ?? defaults.meetingsConfig.maxRecordingMinutes,
    },
    expressiveSpeechProviderId: config.voice?.defaultProvider === 'elevenlabs' ? 'elevenlabs' : 'fish',
    byokModels: {
      anthropic: byok?.anthropicModel || defaults.byokModels.anthropic,
      openai: byok?.openaiModel || defaults.byokModels.openai,
    },
    allowedApiKeyProviders: { anthropic: byok?.allowAnthropic ?? false, openai: byok?.allowOpenAI ?? false },
    announcement: config.announcement?.trim() || null,
    isUpdateRequired: minimumAppVersion !== undefined && compareVersions(appVersion, minimumAppVersion) < 0,
    latestAppVersion: config.latestAppVersion ?? null,
    downloadUrl: config.downloadUrl ?? null,
  };
}

/**
 * A spread would let an explicit `undefined` overwrite a default, so such entries are taken out
 * first. A `false` or 0 is a given value and stays.
 */
function overlaid<Section extends object>(defaults: Section, given: Partial<Section> = {}): Section {
  return { ...defaults, ...Object.fromEntries(Object.entries(given).filter(([, value]) => value !== undefined)) };
}

/**
 * Negative when the first version is older, 0 when they are equal. Parts compare as numbers, so
 * 1.10.0 is above 1.9.3 (10 - 9 = 1 in the second part). A part that is missing or has no leading
 * number counts as 0, which makes 2.0 equal to 2.0.0.
 */
function compareVersions(first: string, second: string): number {
  const partsOf = (version: string) => version.split(/[.-]/).map((part) => Number.parseInt(part, 10) || 0);
  const [firstParts, secondParts] = [partsOf(first), partsOf(second)];
  for (let index = 0; index < Math.max(firstParts.length, secondParts.length); index++) {
    const difference = (firstParts[index] ?? 0) - (secondParts[index] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}
