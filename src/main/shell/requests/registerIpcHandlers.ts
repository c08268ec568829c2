/*
 * Joins the request handlers of all areas into one table and serves it over the desktop's
 * messaging. The areas are given the managers they work with from `appWindows`, while the shell's
 * own few rows are made here. The same table then shows which one-way requests have no handler.
 */
import { serveOperations } from '@bridge/mainSide';
import { isRendererErrorReport } from '@common/pages/rendererErrorReport';
import { companionCalls } from '@main/companion/companionRequests';
import { permissionGuideCalls } from '@main/companion/onboarding/onboardingRequests';
import { sparkPageCalls } from '@main/companion/sparks/pageRequests';
import { whisperCalls } from '@main/companion/whisper/whisperRequests';
import { deskCalls } from '@main/desk/deskCalls';
import { meetingsCalls } from '@main/meetings/meetingsRequests';
import { memoryPageCalls } from '@main/memory/memoryPageCalls';
import { placeCalls } from '@main/memory/places/placeCalls';
import { desktop } from '@platform/desktop';
import { analytics } from '../analytics/analytics';
import { describeApiKeys } from '../apiKeyStore';
import type { AppWindows } from '../appWindows';
import { handleAppAction } from './appActions';
import { warnOfUnservedRequests } from './missingHandlers';
import { handleOverlayAction } from './overlayActions';
import type { PageCalls } from './pageCalls';

/** Puts together the rows that each area keeps in its own folder. Runs once, before the first page loads. */
export function registerIpcHandlers(appWindows: AppWindows): void {
  // Later spreads win: if two areas defined the same name, the lower one would serve it, without
  // an error.
  const calls: Partial<PageCalls> = {
    ...shellCalls(appWindows),
    ...placeCalls(appWindows.companionManager.placesManager),
    ...deskCalls(appWindows.companionManager.deskManager),
    ...meetingsCalls(appWindows.companionManager.meetingsManager),
    ...companionCalls(appWindows.companionManager),
    ...sparkPageCalls(appWindows.companionManager),
    ...permissionGuideCalls(appWindows.companionManager),
    ...whisperCalls(appWindows.companionManager),
    ...memoryPageCalls(appWindows.companionManager.memory),
  };
  serveOperations(desktop().messaging, calls);
  // Needs the finished table: given only part of the rows, it would also warn about requests that
  // are in fact served.
  warnOfUnservedRequests(calls);
}

function shellCalls(
  appWindows: AppWindows,
): PageCalls<'getCompanionState' | 'getApiKeyStatus' | 'sendAction' | 'sendOverlayAction' | 'reportError'> {
  return {
    // The manager is looked up at each call, whereas the areas above receive theirs once, at
    // registration.
    getCompanionState: () => appWindows.companionManager.getState(),
    getApiKeyStatus: describeApiKeys,
    sendAction: (_sender, action) => handleAppAction(action, appWindows),
    sendOverlayAction: (sender, action) => handleOverlayAction(sender, action, appWindows),
    reportError(_sender, report) {
      // The report arrives unchecked, so one of another shape is dropped before it reaches
      // analytics.
      if (isRendererErrorReport(report)) analytics.trackRendererError(report);
    },
  };
}
