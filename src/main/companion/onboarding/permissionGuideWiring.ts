/*
 * Connects the permission guide to the rest of the app in both directions. The host object answers
 * the guide's questions from the store and carries out its requests. The wiring copies each state
 * the guide reports into the store, and closes the guide when its panel is dismissed or setup is
 * completing. The store's copy also serves to recognise a start, so it has to stay one change
 * behind until the handler has compared the two.
 */
import type { GlobalRect } from '@common/geometry/spaces';
import { isPermissionGranted } from '@common/onboarding/permissionGuideState';
import type { PermissionGuideHost } from '@main/onboarding/permissions/permissionGuide';
import { openAccessibilitySettings, openScreenRecordingSettings } from '@main/shell/permissions/privacyPane';
import { registerForAccessibility, registerForScreenRecording } from '@main/shell/permissions/screenPermissions';
import { relaunchApp } from '@main/shell/relaunch';
import type { CompanionManager } from '../companionManager';
import { cursorDisplayBounds } from '../overlay/displayAt';

/** The onboarding window, which steps aside while the guide runs. */
export interface OnboardingVisibility {
  isOpen(): boolean;
  hide(): void;
  show(): void;
  displayBounds(): GlobalRect | null;
}

export function permissionGuideHostOf(companion: CompanionManager): PermissionGuideHost {
  const { store, permissions } = companion;
  return {
    windows: companion.permissionGuideWindows,
    hasPermission: (permission) => isPermissionGranted(permission, store.getState()),
    refreshPermissions: () => permissions.refreshAllPermissions(),
    requestMicrophone: () => permissions.requestMicrophonePermission(),
    openAccessibility() {
      registerForAccessibility();
      openAccessibilitySettings();
    },
    // Registration is awaited before the settings open. The refresh is not awaited, so the
    // relaunch flag depends on what the store holds as soon as that call returns.
    async openScreenRecording() {
      await registerForScreenRecording();
      openScreenRecordingSettings();
      permissions.refreshAllPermissions();
      if (!store.getState().hasScreenRecordingPermission) store.updateState({ needsRelaunchForScreenRecording: true });
    },
    currentDisplayBounds() {
      const { isSequence } = companion.permissionGuide.state;
      // Outside a sequence, or when the onboarding window is absent or reports no bounds, the
      // display under the cursor is used.
      return (isSequence && companion.onboardingVisibility?.displayBounds()) || cursorDisplayBounds();
    },
    hideOnboarding: () => companion.onboardingVisibility?.hide(),
    // A sequence can also be started from the settings box, long after that window has gone.
    showOnboarding() {
      if (companion.onboardingVisibility?.isOpen()) companion.onboardingVisibility.show();
    },
    relaunch: relaunchApp,
  };
}

export function wirePermissionGuide(companion: CompanionManager): void {
  const { store, setup, settingsBox, permissionGuide, permissionGuideWindows } = companion;
  permissionGuide.on('change', (state) => {
    // The box lies above every other window, so it would cover the guide and System Settings alike.
    const isStarting = state.step !== null && store.getState().permissionGuide.step === null;
    // Must run before the store is updated below. Going from no step to a step is a start; moving
    // from one step to the next leaves the box alone.
    if (isStarting) settingsBox.closeSettingsBox({ shouldRestoreFocus: false });
    store.updateState({ permissionGuide: state });
  });
  permissionGuideWindows.on('panelDismissed', () => permissionGuide.close());
  setup.on('completing', () => permissionGuide.close());
}
