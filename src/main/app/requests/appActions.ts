import { type AppAction, appActionSchema } from '@common/actions/appAction';
import { dispatch, type Handlers } from '@common/handlers';
import { companionActions } from '@main/companion/companionRequests';
import { memoryActions } from '@main/companion/memory/memoryActions';
import { onboardingActions, permissionActions } from '@main/companion/onboarding/onboardingRequests';
import { sparkPageActions } from '@main/companion/sparks/sparksRequests';
import { whisperActions } from '@main/companion/whisper/whisperRequests';
import { integrationActions } from '@main/integrations/integrationActions';
import { integrationManager } from '@main/integrations/integrationManager';
import { meetingsActions } from '@main/meetings/meetingsRequests';
import type { AppWindows } from '../appWindows';
import { shellActions } from './shellActions';

/** An action that fails its checks is dropped. The work that one starts is not awaited. */
export function handleAppAction(sent: unknown, appWindows: AppWindows): void {
  const action = appActionSchema.safeParse(sent).data;
  if (action) dispatch(appActionHandlers(appWindows), action);
}

function appActionHandlers(appWindows: AppWindows): Handlers<AppAction> {
  const { companionManager } = appWindows;
  return {
    ...shellActions({
      ...appWindows,
      putSettingsBoxAway: () => companionManager.settingsBox.closeSettingsBox({ shouldRestoreFocus: false }),
      prepareForSignOut() {
        integrationManager.reset();
        void companionManager.meetingsManager.discard();
      },
    }),
    ...companionActions(companionManager),
    ...onboardingActions(companionManager, () => appWindows.onboardingWindowManager.close()),
    ...permissionActions(companionManager),
    ...memoryActions(companionManager),
    ...meetingsActions(companionManager.meetingsManager),
    ...integrationActions,
    ...sparkPageActions(companionManager),
    ...whisperActions(companionManager),
  };
}
