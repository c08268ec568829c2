import type { CompanionManager } from '@main/companion/companionManager';
import { analytics } from '@main/shell/analytics/analytics';
import { accountService } from '@main/shell/cloud/accountService';
import { remoteConfigService } from '@main/shell/cloud/remoteConfigService';

/** Makes the companion, analytics and the configuration follow the account, then restores what the last run knew. */
export async function connectAccountAndConfig(
  companionManager: CompanionManager,
  showSettings: () => void,
): Promise<void> {
  let previousUserId: string | null = null;
  accountService.on('change', (account) => {
    const { userId, email, name } = account;
    companionManager.account.setAccountState(account);
    if (userId) analytics.identifyUser(userId, email, name);
    else analytics.clearUser();

    if (userId === previousUserId) return;
    if (previousUserId) remoteConfigService.reset();
    if (userId) remoteConfigService.start();
    previousUserId = userId;
  });
  remoteConfigService.on('change', (config) => companionManager.account.setCloudConfig(config));
  accountService.on('signedIn', showSettings).on('sessionEnded', showSettings);

  await accountService.load();
  remoteConfigService.loadCached(accountService.currentState.userId);
}
