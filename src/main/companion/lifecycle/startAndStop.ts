/*
 * Starts and stops the parts of the companion in a set order. On the way up, permissions and
 * schedules come before the orb and the tour, which build on them. On the way down, whatever
 * listens, runs or speaks is silenced first and the timers follow. Stopping is synchronous
 * throughout, so no timer can fire between two of its steps.
 */
import { integrationManager } from '@main/integrations/integrationManager';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import type { CompanionManager } from '../companionManager';
import { resumeUnfinishedTour, stopTour } from '../onboarding/tourWiring';
import { startSummary } from './startSummary';

/** The account and the cached configuration are restored by now, and the audio page has loaded. */
export async function startCompanion(companion: CompanionManager): Promise<void> {
  // This comes first because it reads the permissions at once: the summary and the resting orb
  // below go by the flags it stores.
  companion.permissions.start();
  companion.orbHome.start();
  companion.sleepRecovery.start();
  companion.absence.start();
  companion.reminderScheduler.start();
  companion.morningBriefScheduler.start();
  companion.memory.start();
  companion.dreaming.start();
  // The answer is not waited for, so a slow audio page does not hold up the start.
  void audioWindowBridge.send({ type: 'listMicrophones' });

  companion.consentWindowManager.prepare();
  companion.speechOutput.preloadVoice();
  console.log(startSummary(companion.getState()));

  companion.openConversation.syncPortalGestureDetector();
  companion.overlay.showRestingOrbIfReady();
  companion.sparkRelay.start();
  resumeUnfinishedTour(companion);
}

/** Silencing one part can set a timer of another, so those that only wait are stopped last. */
export function stopCompanion(companion: CompanionManager): void {
  stopTour(companion);
  companion.permissionGuide.close();
  companion.microphoneCheck.stop();
  companion.sparkDelivery.stop();
  companion.sparkRelay.dispose();
  companion.morningBriefScheduler.stop();
  companion.agentManager.shutdown();
  companion.watching.stop();
  companion.whisperManager.shutdown();
  companion.globalPushToTalkShortcutMonitor.stop();
  companion.portalGestureDetector.stop();
  companion.lassoTracker.stop();
  // The end of a dictation can reach PushToTalk as a state change, which schedules the wind-down
  // when no turn is running. That is why windDown is stopped further down.
  companion.zerirDictationManager.cancelCurrentDictation();
  companion.interruptions.stopEverything('new-question');
  companion.overlayWindowManager.hideOverlay();

  companion.placesManager.dispose();
  companion.deskManager.dispose();
  integrationManager.cancelConnect();
  companion.openConversation.stop();
  companion.reminderScheduler.stop();
  companion.meetingsManager.stopWatching();
  companion.announcer.dropWaiting();
  companion.handsFree.stop();
  companion.permissions.stop();
  companion.orbHome.stop();
  companion.sleepRecovery.stop();
  companion.absence.stop();
  companion.speaker.clearCaption();
  companion.drawings.stop();
  companion.windDown.stop();
  companion.dreaming.stop();
  companion.memory.stop();
  companion.turnReporter.stop();
}
