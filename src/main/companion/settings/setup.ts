/*
 * Carries the user from the last onboarding step to the first words that the orb speaks.
 * completeOnboarding notes whether the tour was asked for, saves the progress and shows the
 * overlay; handleWelcomeAnimationFinished later uses that note to choose between the tour and a
 * spoken greeting. A replay of the tour takes a shorter way and reaches the same readyForTour
 * event through a timer.
 */
import { EventEmitter } from 'node:events';
import { localizeShortcutPhrase } from '@common/companion/pushToTalkKeys';
import { skippedTourHello } from '@main/onboarding/tour/tourScript';
import { analytics } from '@main/shell/analytics/analytics';
import { setSetting } from '@main/shell/settingsStore';
import { Timer } from '@main/shell/timing';
import type { CompanionParts } from '../companionParts';

/** Lets the control center fold away first. */
const replayDelayMs = 700;

interface SetupEvents {
  /** The orb is about to make its first appearance. */
  completing: [{ withTour: boolean }];
  /** The orb has appeared, and the user asked for the tour. */
  readyForTour: [];
}

/** The end of onboarding: the orb's first appearance and its first words. */
export class Setup extends EventEmitter<SetupEvents> {
  /**
   * Holds the user's answer between completeOnboarding and the end of the welcome animation, which
   * uses it up.
   */
  private shouldStartTourAfterWelcome = false;
  private readonly replayTimer = new Timer();

  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'account'
      | 'brainSettings'
      | 'preferences'
      | 'voiceSettings'
      | 'openConversation'
      | 'orbHome'
      | 'overlay'
      | 'speaker'
      | 'settingsBox'
      | 'tourNarration'
    >,
  ) {
    super();
  }

  setOnboardingResumeStep(step: number): void {
    this.parts.preferences.save('onboardingResumeStep', step);
    analytics.trackOnboardingStepViewed(step);
  }

  /** Signing in is the last step, so this refuses while signed out. */
  completeOnboarding({ withTour }: { withTour: boolean }): boolean {
    const { account, preferences, voiceSettings, openConversation, orbHome, overlay } = this.parts;
    if (!account.isSignedIn) return false;
    voiceSettings.stopMicCheck();
    this.shouldStartTourAfterWelcome = withTour;
    // Declining the tour is stored as a finished tour with no completed steps.
    if (!withTour) setSetting('tourProgress', { status: 'finished', stepId: null, completedStepIds: [] });
    // Listeners run here, while the store does not yet say that onboarding is complete.
    this.emit('completing', { withTour });

    preferences.save('hasCompletedOnboarding', true);
    preferences.save('onboardingResumeStep', 0);
    analytics.trackOnboardingCompleted();
    openConversation.syncPortalGestureDetector();
    orbHome.moveToCursorDisplay();
    overlay.showOverlay({ isFirstAppearance: true });
    return true;
  }

  /** "Replay the tour". */
  startTour(): void {
    const { store, tourNarration, settingsBox } = this.parts;
    // Before onboarding is complete there is nothing to replay, and the call does nothing.
    if (!store.getState().hasCompletedOnboarding) return;
    tourNarration.prepareTourVoice();
    settingsBox.closeSettingsBox();
    this.replayTimer.start(replayDelayMs, () => this.emit('readyForTour'));
  }

  stop(): void {
    // Cancels a replay that is still waiting out its delay, so readyForTour does not follow.
    this.replayTimer.stop();
  }

  handleWelcomeAnimationFinished(): void {
    const { store, speaker, brainSettings } = this.parts;
    const { brain, platform } = store.getState();
    const withTour = this.shouldStartTourAfterWelcome;
    // Cleared at once, so a later welcome animation does not start the tour again.
    this.shouldStartTourAfterWelcome = false;
    analytics.trackIntroDemoTriggered();

    // A missing brain goes before the tour: the user then hears how to get one, whatever they
    // answered.
    if (!brain.activeBrainId) speaker.speakStandalone(`hey, i'm pavu. ${brainSettings.unavailableHint}`);
    else if (withTour) this.emit('readyForTour');
    else speaker.speakStandalone(localizeShortcutPhrase(skippedTourHello, platform));
  }
}
