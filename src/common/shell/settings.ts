import type { BrainId } from '../brain/brainState';
import type { DisplayPoint } from '../geometry/spaces';
import type { IntegrationAccountRole } from '../integrations/integrationsState';
import { defaultMeetingsSettings, type MeetingsSettings } from '../meetings/meetingsState';
import { defaultTourProgress, type TourProgress } from '../onboarding/tourState';
import { type AgentSettings, defaultAgentSettings } from '../sparks/agentSettings';
import { defaultMorningBriefSettings, type MorningBriefSettings } from '../sparks/morningBrief';
import { defaultKokoroVoiceId, type SpeechProviderId } from '../voice/voices';
import { defaultWhisperSettings, type WhisperSettings } from '../whisper/whisperSettings';

export type SpeechPace = 'normal' | 'slower';

/** What settings.json holds. Times are milliseconds since the epoch; records are replaced whole. */
export interface Settings {
  preferredBrainId: BrainId;
  /** Null means the recommended model. */
  anthropicModelOverride: string | null;
  openaiModelOverride: string | null;
  selectedSpeechProviderId: SpeechProviderId;
  selectedVoiceId: string;
  shouldAskBeforeActing: boolean;
  /** Null means automatic. */
  selectedMicrophoneLabel: string | null;
  /** What automatic switched to when it found its microphone silent. */
  rescuedMicrophoneLabel: string | null;
  isOrbEnabled: boolean;
  isStealthModeEnabled: boolean;
  isShapeshiftEnabled: boolean;
  /** By display key; on any other display the orb docks at the right edge. */
  orbHomeByDisplay: Record<string, DisplayPoint>;
  areCaptionsEnabled: boolean;
  speechPace: SpeechPace;
  isPortalGestureEnabled: boolean;
  isMemoryEnabled: boolean;
  hasCompletedOnboarding: boolean;
  onboardingResumeStep: number;
  hasScreenContentPermission: boolean;
  /** The install id, under which analytics reports while nobody is signed in. */
  analyticsDistinctId: string;
  lastSeenAppVersion: string | null;
  userChosenSettingKeys: SettingKey[];
  /** The accounts to which this computer's memory has had its one upload. */
  cloudMemoryImportedUserIds: string[];
  /** Memory written since then, while the cloud was out of reach, waits to be uploaded. */
  cloudMemoryResyncSince: number | null;
  agentSettings: AgentSettings;
  tourProgress: TourProgress;
  morningBrief: MorningBriefSettings;
  lastMorningBriefDate: string | null;
  lastMorningBriefAt: number | null;
  integrationAccountRoles: Record<string, IntegrationAccountRole>;
  meetingsSettings: MeetingsSettings;
  whisperSettings: WhisperSettings;
  /** When each language was last heard, by its code. */
  recentSpokenLanguages: Record<string, number>;
  pinnedSpokenLanguage: string | null;
}

export type SettingKey = keyof Settings;

/** The install id has no default: the store makes one at the first start. */
export const defaultSettings: Omit<Settings, 'analyticsDistinctId'> = {
  preferredBrainId: 'cloud',
  anthropicModelOverride: null,
  openaiModelOverride: null,
  selectedSpeechProviderId: 'fish',
  selectedVoiceId: defaultKokoroVoiceId,
  shouldAskBeforeActing: true,
  selectedMicrophoneLabel: null,
  rescuedMicrophoneLabel: null,
  isOrbEnabled: true,
  isStealthModeEnabled: true,
  isShapeshiftEnabled: true,
  orbHomeByDisplay: {},
  areCaptionsEnabled: false,
  speechPace: 'normal',
  isPortalGestureEnabled: true,
  isMemoryEnabled: true,
  hasCompletedOnboarding: false,
  onboardingResumeStep: 0,
  hasScreenContentPermission: false,
  lastSeenAppVersion: null,
  userChosenSettingKeys: [],
  cloudMemoryImportedUserIds: [],
  cloudMemoryResyncSince: null,
  agentSettings: defaultAgentSettings,
  tourProgress: defaultTourProgress,
  morningBrief: defaultMorningBriefSettings,
  lastMorningBriefDate: null,
  lastMorningBriefAt: null,
  integrationAccountRoles: {},
  meetingsSettings: defaultMeetingsSettings,
  whisperSettings: defaultWhisperSettings,
  recentSpokenLanguages: {},
  pinnedSpokenLanguage: null,
};
