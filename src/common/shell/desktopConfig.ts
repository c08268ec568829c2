import type { SpeechProviderId } from '../voice/voices';
import type { AgentsConfig, FeatureFlags } from './cloudState';

/** What the cloud configures for the signed-in user. Any member may be absent. */
export interface DesktopConfig {
  featureFlags?: Partial<FeatureFlags>;
  agents?: Partial<AgentsConfig>;
  integrations?: { available?: string[] };
  meetings?: { enabled?: boolean; isConfigured?: boolean; maxRecordingMinutes?: number };
  voice?: { defaultProvider?: SpeechProviderId; liveStreaming?: boolean; fingerprint?: string };
  byok?: { anthropicModel?: string; openaiModel?: string; allowAnthropic?: boolean; allowOpenAI?: boolean };
  /** `spokenThinking` is "off" or an effort level. */
  brain?: { spokenThinking?: string };
  defaults?: { askBeforeActing?: boolean; showCaptions?: boolean };
  announcement?: string;
  minimumAppVersion?: string;
  latestAppVersion?: string;
  downloadUrl?: string;
}
