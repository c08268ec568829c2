import { type BrainState, emptyBrainState } from '../brain/brainState';
import { type DeskState, emptyDeskState } from '../desk/deskState';
import type { DisplayPoint, GlobalRect } from '../geometry/spaces';
import { emptyIntegrationsState, type IntegrationsState } from '../integrations/integrationsState';
import { emptyMeetingsState, type MeetingsState } from '../meetings/meetingsState';
import { emptyMemoryStats, type MemoryStats } from '../memory/memoryRecords';
import { idlePermissionGuideState, type PermissionGuideState } from '../onboarding/permissionGuideState';
import { inactiveTourState, type TourState } from '../onboarding/tourState';
import type { PortalState } from '../overlay/portalState';
import { emptyPlacesState, type PlacesState } from '../places/placesState';
import type { ConsentRequest } from '../screen/consentRequest';
import { type AccountState, signedOutAccountState } from '../shell/account';
import { type CloudState, emptyCloudState } from '../shell/cloudState';
import { idleUpdateStatus, type UpdateStatus } from '../shell/updateStatus';
import { type AgentsState, emptyAgentsState } from '../sparks/agentsState';
import { emptyMorningBriefState, type MorningBriefState } from '../sparks/morningBrief';
import { idleMicCheckState, type MicCheckState } from '../voice/micCheckState';
import { defaultKokoroVoiceId, type SpeechProviderId } from '../voice/voices';
import { defaultWhisperSettings } from '../whisper/whisperSettings';
import { emptyWhisperState, type WhisperState } from '../whisper/whisperState';
import type { VoiceState } from './voiceState';

/**
 * The whole app as the windows see it. It is sent whole after every change, many times a second while
 * somebody speaks, so it holds only small plain values. A snapshot and its records are replaced, never edited.
 */
export type CompanionState = Readonly<{
  /** "darwin" on macOS; pages treat every other name as Windows. */
  platform: string;
  websiteDomain: string;
  voiceState: VoiceState;
  lastTranscript: string | null;
  /** From 0 to 1: the microphone's level while listening, otherwise the voice's. */
  currentAudioPowerLevel: number;
  captionText: string;

  hasAccessibilityPermission: boolean;
  hasScreenRecordingPermission: boolean;
  hasMicrophonePermission: boolean;
  hasScreenContentPermission: boolean;
  allPermissionsGranted: boolean;
  isRequestingScreenContent: boolean;
  needsRelaunchForScreenRecording: boolean;
  permissionGuide: PermissionGuideState;

  /** The display that the orb is on. */
  homeDisplayBounds: GlobalRect;
  /** Where the user left the orb, by display key. */
  orbHomeByDisplay: Record<string, DisplayPoint>;
  isOverlayVisible: boolean;
  isOrbEnabled: boolean;
  isStealthModeEnabled: boolean;
  isShapeshiftEnabled: boolean;
  areCaptionsEnabled: boolean;

  selectedSpeechProviderId: SpeechProviderId;
  selectedVoiceId: string;
  isVoicePreparing: boolean;
  shouldAskBeforeActing: boolean;
  pendingActionConsent: ConsentRequest | null;
  hasCompletedOnboarding: boolean;
  onboardingResumeStep: number;

  isPushToTalkShortcutPressed: boolean;
  transcriptionProviderDisplayName: string;
  availableMicrophoneLabels: string[];
  /** `null` is the automatic choice. */
  selectedMicrophoneLabel: string | null;
  activeMicrophoneLabel: string | null;
  micCheck: MicCheckState;
  tour: TourState;
  isPortalGestureEnabled: boolean;
  isInOpenConversation: boolean;
  portal: PortalState | null;

  appVersion: string;
  /** False for a run from the source. */
  isPackaged: boolean;
  account: AccountState;
  cloud: CloudState;
  brain: BrainState;
  updateStatus: UpdateStatus;

  isMemoryEnabled: boolean;
  memoryStats: MemoryStats;
  isDreaming: boolean;
  /** Grows whenever the memory may have changed. */
  memoryRevision: number;

  agents: AgentsState;
  integrations: IntegrationsState;
  morningBrief: MorningBriefState;
  meetings: MeetingsState;
  places: PlacesState;
  desk: DeskState;
  whisper: WhisperState;
}>;

/** A first run, before anything is known of the machine; the settings and the managers' own states go over it. */
export const emptyCompanionState: CompanionState = {
  platform: '',
  websiteDomain: '',
  voiceState: 'idle',
  lastTranscript: null,
  currentAudioPowerLevel: 0,
  captionText: '',

  hasAccessibilityPermission: false,
  hasScreenRecordingPermission: false,
  hasMicrophonePermission: false,
  hasScreenContentPermission: false,
  allPermissionsGranted: false,
  isRequestingScreenContent: false,
  needsRelaunchForScreenRecording: false,
  permissionGuide: idlePermissionGuideState,

  homeDisplayBounds: { x: 0, y: 0, width: 0, height: 0 },
  orbHomeByDisplay: {},
  isOverlayVisible: false,
  isOrbEnabled: true,
  isStealthModeEnabled: true,
  isShapeshiftEnabled: true,
  areCaptionsEnabled: false,

  selectedSpeechProviderId: 'fish',
  selectedVoiceId: defaultKokoroVoiceId,
  isVoicePreparing: false,
  shouldAskBeforeActing: true,
  pendingActionConsent: null,
  hasCompletedOnboarding: false,
  onboardingResumeStep: 0,

  isPushToTalkShortcutPressed: false,
  transcriptionProviderDisplayName: '',
  availableMicrophoneLabels: [],
  selectedMicrophoneLabel: null,
  activeMicrophoneLabel: null,
  micCheck: idleMicCheckState,
  tour: inactiveTourState,
  isPortalGestureEnabled: true,
  isInOpenConversation: false,
  portal: null,

  appVersion: '',
  isPackaged: true,
  account: signedOutAccountState,
  cloud: emptyCloudState,
  brain: emptyBrainState,
  updateStatus: idleUpdateStatus,

  isMemoryEnabled: true,
  memoryStats: emptyMemoryStats,
  isDreaming: false,
  memoryRevision: 0,

  agents: emptyAgentsState,
  integrations: emptyIntegrationsState,
  morningBrief: emptyMorningBriefState,
  meetings: emptyMeetingsState,
  places: emptyPlacesState,
  desk: emptyDeskState,
  whisper: emptyWhisperState(defaultWhisperSettings),
};
