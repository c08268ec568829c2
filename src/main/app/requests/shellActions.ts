import type { ShellAction } from '@common/actions/shellAction';
import type { Handlers } from '@common/handlers';
import { accountService } from '@main/shell/cloud/accountService';
import { remoteConfigService } from '@main/shell/cloud/remoteConfigService';
import { openLink, openWebPage } from '@main/shell/links';
import { relaunchApp } from '@main/shell/relaunch';
import { desktop } from '@platform/desktop';
import type { AppWindows } from '../appWindows';

interface ShellActionsHost extends Omit<AppWindows, 'companionManager'> {
  /** Closes the settings box without handing focus back, since another window is about to take it. */
  putSettingsBoxAway(): void;
  /** Drops what must not outlive the account: the connected apps, then a recording under way. */
  prepareForSignOut(): void;
}

export function shellActions(host: ShellActionsHost): Handlers<ShellAction> {
  const { app } = desktop();
  return {
    openOnboarding() {
      host.putSettingsBoxAway();
      host.onboardingWindowManager.show();
    },
    closeOnboarding: () => host.onboardingWindowManager.close(),
    openMemoryWindow() {
      host.putSettingsBoxAway();
      host.memoryWindowManager.show();
    },
    relaunchApp,
    quit: () => app.quit(),
    openWebPage({ page }) {
      host.putSettingsBoxAway();
      openWebPage(page);
    },
    openLink: ({ url }) => openLink(url),
    refreshCloudConfig: () => remoteConfigService.refresh(),
    restartToUpdate: () => host.appUpdater.restartToUpdate(),
    checkForUpdates: () => host.appUpdater.checkNow(),
    signIn: () => accountService.signIn(),
    cancelSignIn: () => accountService.cancelSignIn(),
    signOut() {
      host.prepareForSignOut();
      accountService.signOut();
    },
  };
}
