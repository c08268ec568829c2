/*
 * Defines the cloud-derived state of the app and the value it has before a configuration exists.
 * Unlike `DesktopConfig`, whose members may all be absent, `CloudState` has no optional members,
 * so readers need no fallbacks of their own. `emptyCloudState` is assembled from the defaults
 * here, and `isLocalModeAllowed` reads the key permissions in whichever state it is given.
 */
import type { IntegrationId } from '../integrations/integrationCatalog';
import type { ExpressiveSpeechProviderId } from '../voice/voices';
import type { ApiKeyProvider } from './apiKeys';

export interface FeatureFlags {
  portalSummon: boolean;
  computerUse: boolean;
  dreaming: boolean;
  cloudTranscription: boolean;
  backgroundAgents: boolean;
}

export interface AgentsConfig {
  enabled: boolean;
  defaultMaxRuntimeMinutes: number;
  webSearchUnits: number;
  webFetchUnits: number;
  maxSearchesPerRequest: number;
  maxFetchesPerRequest: number;
}

/** What the desktop configuration means for the app, with every gap filled. */
export interface CloudState {
  hasConfig: boolean;
  featureFlags: FeatureFlags;
  agentsConfig: AgentsConfig;
  availableIntegrationIds: IntegrationId[];
  meetingsConfig: { isEnabled: boolean; maxRecordingMinutes: number };
  expressiveSpeechProviderId: ExpressiveSpeechProviderId;
  byokModels: Record<ApiKeyProvider, string>;
  allowedApiKeyProviders: Record<ApiKeyProvider, boolean>;
  announcement: string | null;
  isUpdateRequired: boolean;
  latestAppVersion: string | null;
  downloadUrl: string | null;
}

/**
 * Every flag is on, so a true flag does not show that a configuration arrived; only `hasConfig`
 * tells that.
 */
const defaultFeatureFlags: FeatureFlags = {
  portalSummon: true,
  computerUse: true,
  dreaming: true,
  cloudTranscription: true,
  backgroundAgents: true,
};

const defaultAgentsConfig: AgentsConfig = {
  enabled: true,
  defaultMaxRuntimeMinutes: 30,
  webSearchUnits: 3300,
  webFetchUnits: 0,
  maxSearchesPerRequest: 5,
  maxFetchesPerRequest: 5,
};

/**
 * It must name every `ApiKeyProvider`, or `emptyCloudState` no longer compiles.
 */
const fallbackByokModels = { anthropic: 'claude-sonnet-5-5', openai: 'gpt-5.1' };

/** The state while there is no configuration. */
export const emptyCloudState: CloudState = {
  hasConfig: false,
  featureFlags: defaultFeatureFlags,
  agentsConfig: defaultAgentsConfig,
  availableIntegrationIds: [],
  meetingsConfig: { isEnabled: false, maxRecordingMinutes: 180 },
  expressiveSpeechProviderId: 'fish',
  byokModels: fallbackByokModels,
  allowedApiKeyProviders: { anthropic: false, openai: false },
  announcement: null,
  isUpdateRequired: false,
  latestAppVersion: null,
  downloadUrl: null,
};

/** Local mode is thinking with the user's own key. */
export function isLocalModeAllowed({ allowedApiKeyProviders: { anthropic, openai } }: CloudState): boolean {
  // One allowed provider is enough: false and true give true, while the empty state, with both
  // false, gives false.
  return anthropic || openai;
}
