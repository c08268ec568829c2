/*
 * Joins the tour manager to the parts that speak, demonstrate and notice what the user does. The
 * host lets the manager read state and have lines spoken, while the wiring carries events back to
 * it and mirrors its state in the store. The last two functions pick up a tour stored as active
 * and stop all parts of the tour.
 */
import type { TourManagerHost } from '@main/onboarding/tour/tourManager';
import { getSetting } from '@main/shell/settingsStore';
import type { CompanionManager } from '../companionManager';

export function tourHostOf(companion: CompanionManager): TourManagerHost {
  return {
    getSnapshot: () => companion.getState(),
    ensureOverlayVisible: () => companion.tourNarration.ensureOverlayForTour(),
    say: (line) => companion.tourNarration.queueTourLine(line),
    silence: () => companion.tourNarration.silenceTour(),
    isNarrating: () => companion.tourNarration.isNarrating,
    msSinceLastActivity: () => companion.activity.msSinceLastActivity,
  };
}

export function wireTour(companion: CompanionManager): void {
  const { store, setup, tourManager, tourNarration, tourDemos } = companion;
  tourManager.on('change', (tour) => {
    store.updateState({ tour });
    // Runs on each change that still has these values. Repeated calls during a search return at
    // once.
    if (tour.stepId === 'point' && tour.stage === 'waiting') void tourDemos.prepareTourPointTarget();
  });
  // With a tour, the voice is prepared while setup completes, ahead of the later event that begins
  // it. Without one, the tour is ended here.
  setup
    .on('completing', ({ withTour }) => (withTour ? tourNarration.prepareTourVoice() : tourManager.end()))
    .on('readyForTour', () => tourManager.begin());
  companion.speechOutput.on('utteranceStarted', (utteranceId) => tourNarration.handleUtteranceStarted(utteranceId));
  // Cancels cues only. Queued lines stay, and the line that was cut off is still reported as
  // spoken, so the tour can go on.
  companion.interruptions.on('stopping', () => tourNarration.cancelTourCues());
  wireStepCompletion(companion);
}

/**
 * Events are passed on whatever the current step is; the manager decides what they mean for it.
 */
function wireStepCompletion(companion: CompanionManager): void {
  const { tourManager, turns, drawings, openConversation, settingsBox, agentManager } = companion;
  agentManager.on('spawned', () => tourManager.handleSparkStarted());
  turns.on('answered', (turn, hasSpoken) => tourManager.handleTurnFinished(turn.request.kind, hasSpoken));
  drawings.on('showedSomething', () => tourManager.handleShowedSomething());
  openConversation
    .on('opened', () => tourManager.handlePortalOpened())
    .on('closed', () => tourManager.handlePortalClosed());
  settingsBox
    .on('opened', () => tourManager.handleSettingsBoxOpened())
    .on('settled', () => tourManager.handleSettingsBoxSettled())
    .on('closing', () => tourManager.handleSettingsBoxClosing())
    .on('closed', () => tourManager.handleSettingsBoxClosed());
}

export function resumeUnfinishedTour({ store, tourManager, tourNarration }: CompanionManager): void {
  const { hasCompletedOnboarding, allPermissionsGranted } = store.getState();
  if (!hasCompletedOnboarding || !allPermissionsGranted || getSetting('tourProgress').status !== 'active') return;
  // Comes before resuming, because lines look up their clips at the moment they are queued.
  tourNarration.prepareTourVoice();
  tourManager.resumeIfActive();
}

/** The tour goes first, so that silencing its line does not move it on. */
export function stopTour({ setup, tourManager, tourNarration, tourDemos }: CompanionManager): void {
  setup.stop();
  tourManager.stop();
  tourNarration.stop();
  tourDemos.stop();
}
