/*
 * Maps the onboarding and permission requests of the pages onto the companion's managers. The
 * handlers hold no state of their own and mostly pass a request on; where they choose, it is
 * between a tour's start and its later commands, or between one permission and the whole sequence.
 */
import type { OnboardingAction } from '@common/actions/onboardingAction';
import type { PermissionAction } from '@common/actions/permissionAction';
import type { Handlers } from '@common/handlers';
import { revealAppInFinder } from '@main/onboarding/permissions/appBundle';
import type { PageCalls } from '@main/shell/pageCalls';
import { openAccessibilitySettings, openAutomationSettings } from '@main/shell/permissions/privacyPane';
import type { CompanionManager } from '../companionManager';

export function onboardingActions(
  companion: CompanionManager,
  closeOnboarding: () => void,
): Handlers<OnboardingAction> {
  const { setup, voiceSettings, tourManager, tourNarration } = companion;
  return {
    setOnboardingStep: ({ step }) => setup.setOnboardingResumeStep(step),
    completeOnboarding({ withTour }) {
      // The window closes only if setup reports that onboarding was completed; otherwise it stays
      // open.
      if (setup.completeOnboarding({ withTour })) closeOnboarding();
    },
    startMicCheck: () => voiceSettings.startMicCheck(),
    stopMicCheck: () => voiceSettings.stopMicCheck(),
    prepareTourVoice: () => tourNarration.prepareTourVoice(),
    // Starting goes through setup, while the other commands go straight to the tour manager.
    tour: ({ command }) => (command === 'start' ? setup.startTour() : tourManager.command(command)),
  };
}

export function permissionActions({ permissions, permissionGuide }: CompanionManager): Handlers<PermissionAction> {
  return {
    requestMicrophonePermission: () => permissions.requestMicrophonePermission(),
    requestScreenContentPermission: () => permissions.requestScreenContentPermission(),
    requestAccessibilityPermission: () => permissionGuide.startSingle('accessibility'),
    requestScreenRecordingPermission: () => permissionGuide.startSingle('screen-recording'),
    // Shows the app in Finder and opens the settings pane as well, so that both are at hand.
    revealAppForAccessibility() {
      revealAppInFinder();
      openAccessibilitySettings();
    },
    openAutomationSettings,
    // Without a permission, the guide goes through all the steps in order.
    startPermissionGuide: ({ permission }) =>
      permission ? permissionGuide.startSingle(permission) : permissionGuide.startSequence(),
    permissionGuideProceed: () => permissionGuide.proceed(),
    closePermissionGuide: () => permissionGuide.close(),
  };
}

/**
 * The sender is passed on because the windows decide by it whether a drag may start.
 */
export function permissionGuideCalls({ permissionGuideWindows }: CompanionManager): PageCalls<'startAppDrag'> {
  return { startAppDrag: (sender) => permissionGuideWindows.startAppDrag(sender) };
}
