/*
 * Builds the first state from the empty one, laying over it what the desktop, the environment, the
 * key store and the saved settings can tell at once. Nothing is awaited, so the state can be had
 * before any other part has started. Fields that are not named here keep their empty values until
 * a later update of the store.
 */
import { type CompanionState, emptyCompanionState } from '@common/companion/companionState';
import { describeApiKeys } from '@main/shell/apiKeyStore';
import { websiteDomain } from '@main/shell/environment';
import { getSetting } from '@main/shell/settingsStore';
import { desktop } from '@platform/desktop';
import { cursorDisplayBounds } from './overlay/displayAt';

/** What is known before any manager has reported: the machine and the settings. */
export function initialCompanionState(): CompanionState {
  const { os, app } = desktop();
  // The empty state is spread first, so that the fields after it win. A nested object replaces the
  // whole of the former one, which is why brain spreads its own empty value again. With 'kokoro'
  // chosen the voice begins as preparing, with another provider it does not. hasSources begins as
  // false until wireConnectedApps works it out from the usable integrations.
  return {
    ...emptyCompanionState,
    platform: os,
    websiteDomain: websiteDomain(),
    appVersion: app.version,
    isPackaged: app.isPackaged,
    homeDisplayBounds: cursorDisplayBounds(),
    hasScreenContentPermission: getSetting('hasScreenContentPermission'),
    orbHomeByDisplay: getSetting('orbHomeByDisplay'),
    isOrbEnabled: getSetting('isOrbEnabled'),
    isStealthModeEnabled: getSetting('isStealthModeEnabled'),
    isShapeshiftEnabled: getSetting('isShapeshiftEnabled'),
    areCaptionsEnabled: getSetting('areCaptionsEnabled'),
    selectedSpeechProviderId: getSetting('selectedSpeechProviderId'),
    selectedVoiceId: getSetting('selectedVoiceId'),
    isVoicePreparing: getSetting('selectedSpeechProviderId') === 'kokoro',
    shouldAskBeforeActing: getSetting('shouldAskBeforeActing'),
    hasCompletedOnboarding: getSetting('hasCompletedOnboarding'),
    onboardingResumeStep: getSetting('onboardingResumeStep'),
    selectedMicrophoneLabel: getSetting('selectedMicrophoneLabel'),
    isPortalGestureEnabled: getSetting('isPortalGestureEnabled'),
    isMemoryEnabled: getSetting('isMemoryEnabled'),
    brain: {
      ...emptyCompanionState.brain,
      preferredBrainId: getSetting('preferredBrainId'),
      apiKeys: describeApiKeys(),
      modelOverrides: { anthropic: getSetting('anthropicModelOverride'), openai: getSetting('openaiModelOverride') },
    },
    morningBrief: {
      settings: getSetting('morningBrief'),
      lastBriefDate: getSetting('lastMorningBriefDate'),
      hasSources: false,
    },
  };
}
