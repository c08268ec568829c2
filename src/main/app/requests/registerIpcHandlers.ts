import { type RequestName, serveOperations } from '@bridge/mainSide';
import { isRendererErrorReport } from '@common/pages/rendererErrorReport';
import { companionCalls } from '@main/companion/companionRequests';
import { permissionGuideCalls } from '@main/companion/onboarding/onboardingRequests';
import { sparkPageCalls } from '@main/companion/sparks/sparksRequests';
import { whisperCalls } from '@main/companion/whisper/whisperRequests';
import { deskCalls } from '@main/desk/deskCalls';
import { meetingsCalls } from '@main/meetings/meetingsRequests';
import { memoryCalls } from '@main/memory/memoryCalls';
import { placeCalls } from '@main/places/placeCalls';
import { analytics } from '@main/shell/analytics/analytics';
import { describeApiKeys } from '@main/shell/apiKeyStore';
import type { PageCalls } from '@main/shell/pageCalls';
import { desktop } from '@platform/desktop';
import type { AppWindows } from '../appWindows';
import { handleAppAction } from './appActions';
import { handleOverlayAction } from './overlayActions';

type ServedByItsWindow = 'getOverlayInitInfo' | 'sendAudioEvent';

/** Puts together the rows that each area keeps in its own folder. Runs once, before the first page loads. */
export function registerIpcHandlers(appWindows: AppWindows): void {
  const { companionManager } = appWindows;
  const calls: PageCalls<Exclude<RequestName, ServedByItsWindow>> = {
    ...shellCalls(appWindows),
    ...placeCalls(companionManager.placesManager),
    ...deskCalls(companionManager.deskManager),
    ...meetingsCalls(companionManager.meetingsManager),
    ...companionCalls(companionManager),
    ...sparkPageCalls(companionManager),
    ...permissionGuideCalls(companionManager),
    ...whisperCalls(companionManager),
    ...memoryCalls(companionManager.memory),
  };
  serveOperations(desktop().messaging, calls);
}

function shellCalls(
  appWindows: AppWindows,
): PageCalls<'getCompanionState' | 'getApiKeyStatus' | 'sendAction' | 'sendOverlayAction' | 'reportError'> {
  return {
    getCompanionState: () => appWindows.companionManager.getState(),
    getApiKeyStatus: describeApiKeys,
    sendAction: (_sender, action) => handleAppAction(action, appWindows),
    sendOverlayAction: (sender, action) => handleOverlayAction(sender, action, appWindows),
    reportError(_sender, report) {
      if (isRendererErrorReport(report)) analytics.trackRendererError(report);
    },
  };
}
