import type { ShortcutTransition } from '@main/screen/input/globalPushToTalkShortcutMonitor';
import { warmMenuBarItems } from '@main/screen/pointing/menuBarItems';
import type { DictationState } from '@main/voice/listening/dictationManager';
import { normalizePavuName } from '@main/voice/vocabulary/pavuName';
import type { CompanionParts } from '../companionParts';

/** From the shortcut going down to the final words. The press starts all that the turn will need, so it waits on little. */
export class PushToTalk {
  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'zerirDictationManager'
      | 'latencyTracer'
      | 'account'
      | 'absence'
      | 'activity'
      | 'turns'
      | 'turnMemory'
      | 'earlyTurn'
      | 'heard'
      | 'lasso'
      | 'screenContext'
      | 'interruptions'
      | 'windDown'
      | 'openConversation'
      | 'settingsBox'
      | 'orbHome'
      | 'overlay'
      | 'watching'
    >,
  ) {}

  handleShortcutTransition(transition: ShortcutTransition): void {
    const { store } = this.parts;
    store.updateState({ isPushToTalkShortcutPressed: transition === 'pressed' });
    if (!store.getState().hasCompletedOnboarding) return;
    if (transition === 'pressed') this.handleKeysDown();
    else if (transition === 'released') this.handleKeysUp();
    else this.cancelPress();
  }

  /** Nothing that was said or circled counts. */
  cancelPress(): void {
    this.parts.lasso.cancelLasso();
    this.parts.zerirDictationManager.cancelCurrentDictation();
  }

  handleDictationStateChange({ currentAudioPowerLevel }: DictationState): void {
    const { store, activity, earlyTurn, turns, windDown } = this.parts;
    if (activity.isListeningNow) store.updateState({ currentAudioPowerLevel });
    if (!activity.isDictating) earlyTurn.handleDictationEnded();
    activity.recomputeVoiceState();
    if (!activity.isDictating && !turns.isRunning) windDown.scheduleWindDown();
  }

  /** Words that are still on their way would start a turn after the stop. Those of a demonstration are no question. */
  cancelQuestion(): void {
    const { store, activity, zerirDictationManager } = this.parts;
    // A press outlasts a recording that failed, and would be apologized for when the keys come up.
    const isAsking = activity.isDictating || store.getState().isPushToTalkShortcutPressed;
    if (isAsking && activity.watchingPhase !== 'watching') zerirDictationManager.cancelCurrentDictation();
  }

  /** Text that stands for a whole press: the keys, the speech and its transcript. */
  hearText(text: string): void {
    const { latencyTracer, heard, overlay, account, screenContext, watching } = this.parts;
    if (watching.watchingPhase === 'watching') {
      watching.handleNarration(text, 'push_to_talk');
      return;
    }
    const isStopDeferred = this.makeWayForQuestion();
    if (account.isSignedIn) {
      screenContext.startEarlyScreenCapture();
      overlay.showForInteraction();
    }
    latencyTracer.begin();
    heard.handleHeard(normalizePavuName(text), { isStopDeferred });
  }

  private handleKeysDown(): void {
    const { account, activity, openConversation, settingsBox, orbHome, lasso, screenContext, turnMemory, overlay } =
      this.parts;
    if (activity.isDictating || this.parts.absence.isScreenLocked) return;
    if (!account.isSignedIn) {
      account.showSignedOutHint();
      return;
    }
    if (activity.watchingPhase === 'watching') {
      this.dictateNarration();
      return;
    }
    openConversation.exitOpenConversation();
    settingsBox.closeSettingsBox();
    const isStopDeferred = this.makeWayForQuestion();

    orbHome.moveToCursorDisplay();
    lasso.startLasso();
    screenContext.startEarlyScreenCapture();
    warmMenuBarItems();
    turnMemory.prefetchNickname();
    overlay.showForInteraction();
    this.startDictation(isStopDeferred);
  }

  /** A turn that has begun to act is left running, since the words may be only a check-in. Gives whether it was. */
  private makeWayForQuestion(): boolean {
    const { turns, interruptions, windDown, turnMemory } = this.parts;
    const isStopDeferred = turns.hasActedThisTurn;
    if (!isStopDeferred) interruptions.stopEverything('new-question');
    windDown.cancelWindDownTimers();
    turnMemory.forgetPrefetch();
    return isStopDeferred;
  }

  private startDictation(isStopDeferred: boolean): void {
    const { zerirDictationManager, heard, earlyTurn } = this.parts;
    void zerirDictationManager.startPushToTalkFromKeyboardShortcut(
      (text, confidence) => heard.handleHeard(normalizePavuName(text), { confidence, isStopDeferred }),
      {
        onTranscriptUpdate: (text) => earlyTurn.handleWordsSoFar(normalizePavuName(text)),
        onUtteranceSettled: (text, confidence) =>
          earlyTurn.handleUtteranceSettled(normalizePavuName(text), { confidence, isStopDeferred }),
      },
    );
  }

  /** During a demonstration the user's words tell of it, and are never a question. */
  private dictateNarration(): void {
    const { watching, windDown, zerirDictationManager } = this.parts;
    watching.yieldMicrophone();
    windDown.cancelWindDownTimers();
    void zerirDictationManager.startPushToTalkFromKeyboardShortcut((text) =>
      watching.handleNarration(text, 'push_to_talk'),
    );
  }

  private handleKeysUp(): void {
    const { activity, earlyTurn, lasso, turnMemory, zerirDictationManager } = this.parts;
    earlyTurn.handleKeysUp();
    lasso.finishLasso();
    zerirDictationManager.stopPushToTalkFromKeyboardShortcut();
    if (activity.isDictating) turnMemory.prefetchLastWords();
  }
}
