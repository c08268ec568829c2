/*
 * Takes in a new account or a new cloud configuration, writes it to the store and then brings the
 * other parts into line with it. Both entry points end in applyCloudSwitches, which recomputes the
 * brain and the voice from the store, so the store has to be updated first. A change of account
 * also raises events and, when a user leaves, clears what was kept for them. The signed-out hint
 * stands apart and only shares the store and the wind-down timers.
 */
import { EventEmitter } from 'node:events';
import { secondMs } from '@common/durations';
import type { AccountState } from '@common/shell/account';
import { isLocalModeAllowed } from '@common/shell/cloudState';
import type { DesktopConfig } from '@common/shell/desktopConfig';
import { setSpokenThinkingLevel } from '@main/brain/clients/spokenThinking';
import { cloudStateFromConfig } from '@main/shell/cloud/cloudStateFromConfig';
import { memoryVocabulary } from '@main/voice/vocabulary/memoryVocabulary';
import type { CompanionParts } from '../companionParts';

const signedOutHintCaption = 'Sign in to start using Pavu';
const signedOutSettingsThrottleMs = 10 * secondMs;

/** Each comes once the state holds the change. */
interface AccountEvents {
  /**
   * Raised only when the signed-in flag flips. Going straight from one account to another gives
   * userChanged alone.
   */
  signedIn: [];
  signedOut: [];
  /** A sign-in, a sign-out or another account: nothing of the previous user may be kept. */
  userChanged: [userId: string | null];
  configChanged: [];
  /** After every change of the account or the configuration, with the brain and the voice already in step. */
  switchesApplied: [{ hasLocalModeBegun: boolean }];
}

/** Makes the companion follow who is signed in and what the cloud has configured for them. */
export class Account extends EventEmitter<AccountEvents> {
  /** An own key is allowed, so the on-device models are kept warm. */
  isLocalModeAllowed = false;
  private lastSignedOutSettingsAt = 0;

  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'agent'
      | 'brainSettings'
      | 'preferences'
      | 'voiceSettings'
      | 'interruptions'
      | 'pushToTalk'
      | 'openConversation'
      | 'overlay'
      | 'speaker'
      | 'drawings'
      | 'windDown'
      | 'turns'
      | 'turnMemory'
      | 'turnReporter'
      | 'showSettings'
    >,
  ) {
    super();
  }

  get isSignedIn(): boolean {
    return this.parts.store.getState().account.isSignedIn;
  }

  setAccountState(account: AccountState): void {
    const { store } = this.parts;
    // Read before the update, since the comparisons below need the old account beside the new one.
    const previous = store.getState().account;
    store.updateState({ account });
    memoryVocabulary.setExtraNames(account.name ? [account.name] : []);

    // On a sign-out the running work stops first, and only then does followUser clear the reply,
    // caption and drawings that it may have left.
    if (previous.isSignedIn && !account.isSignedIn) this.handleSignedOut();
    if (previous.userId !== account.userId) this.followUser(account.userId, previous.userId);
    if (!previous.isSignedIn && account.isSignedIn) this.emit('signedIn');
    this.applyCloudSwitches();
  }

  setCloudConfig(config: DesktopConfig | null): void {
    const { store, preferences, voiceSettings } = this.parts;
    store.updateState({ cloud: cloudStateFromConfig(config, store.getState().appVersion) });
    this.emit('configChanged');
    // A null configuration still resets the cloud state above, but the thinking level and the
    // defaults applied earlier stay as they are.
    if (config) {
      setSpokenThinkingLevel(config.brain?.spokenThinking);
      preferences.applyRemoteDefaults(config.defaults);
      voiceSettings.applyRemoteDefault(config.voice?.defaultProvider);
    }
    this.applyCloudSwitches();
  }

  showSignedOutHint(): void {
    const { store, overlay, windDown, speaker } = this.parts;
    if (store.getState().allPermissionsGranted) overlay.showForInteraction();
    windDown.cancelWindDownTimers();
    speaker.showCaption(signedOutHintCaption);
    windDown.scheduleWindDown();

    // The caption comes back on each call, the settings at most once in ten seconds: a call 4 s
    // after they opened ends here, one 11 s after opens them again. The starting value of 0 lets
    // the first call through.
    if (Date.now() - this.lastSignedOutSettingsAt <= signedOutSettingsThrottleMs) return;
    this.lastSignedOutSettingsAt = Date.now();
    this.parts.showSettings();
  }

  private handleSignedOut(): void {
    const { interruptions, openConversation, pushToTalk, windDown } = this.parts;
    console.log('🔒 Signed out: Pavu is gated until the next sign-in');
    interruptions.stopEverything('new-question');
    openConversation.exitOpenConversation();
    this.emit('signedOut');
    pushToTalk.cancelQuestion();
    windDown.scheduleWindDown();
  }

  private followUser(userId: string | null, previousUserId: string | null): void {
    // From null to a user there is nobody to forget, so a first sign-in keeps what is on screen.
    if (previousUserId) this.forgetPreviousUser();
    this.parts.turnReporter.followUser(userId);
    this.emit('userChanged', userId);
  }

  private forgetPreviousUser(): void {
    const { store, agent, brainSettings, turns, turnMemory, speaker, drawings } = this.parts;
    agent.reset();
    brainSettings.setNotice(null);
    turns.forgetLastReply();
    turnMemory.forgetPrefetch();
    speaker.clearCaption();
    drawings.clearDrawings();
    store.updateState({ lastTranscript: null });
  }

  private applyCloudSwitches(): void {
    const { store, brainSettings, voiceSettings, openConversation } = this.parts;
    // Kept so that the event reports the step from false to true only, and not each later pass
    // while local mode stays allowed.
    const wasLocalModeAllowed = this.isLocalModeAllowed;
    this.isLocalModeAllowed = isLocalModeAllowed(store.getState().cloud);

    brainSettings.recomputeBrain();
    voiceSettings.applyCloudSwitches(this.isLocalModeAllowed);
    this.emit('switchesApplied', { hasLocalModeBegun: this.isLocalModeAllowed && !wasLocalModeAllowed });
    openConversation.syncPortalGestureDetector();
  }
}
