import type { ControlCenterRoute } from '@common/controlCenter/route';
import { Timer } from '@main/shell/timing';
import type { AppWindows } from './appWindows';

const settingsOnLaunchDelayMs = 600;

/** Decides what the user sees when the settings are asked for: until onboarding is over, that is its window. */
export class Surfaces {
  private readonly launchDelay = new Timer();

  constructor(private readonly appWindows: AppWindows) {}

  showSettingsSurface(route: ControlCenterRoute = { view: 'settings' }): void {
    const { companionManager, onboardingWindowManager } = this.appWindows;
    const isOnboarding = onboardingWindowManager.isOpen() || !companionManager.getState().hasCompletedOnboarding;
    if (isOnboarding) onboardingWindowManager.show();
    else companionManager.settingsBox.openSettingsBox(route);
  }

  showStartupSurface(): void {
    const { hasCompletedOnboarding, account, allPermissionsGranted } = this.appWindows.companionManager.getState();
    if (!hasCompletedOnboarding) {
      this.appWindows.onboardingWindowManager.show();
    } else if (!account.isSignedIn || !allPermissionsGranted) {
      this.launchDelay.start(settingsOnLaunchDelayMs, () => this.showSettingsSurface());
    }
  }

  stop(): void {
    this.launchDelay.stop();
  }
}
