import { desktop } from '@platform/desktop';
import type { CompanionParts } from '../companionParts';

/**
 * Whoever speaks at a locked or sleeping computer is not asking Pavu anything, and nothing there is Pavu's to click or
 * type into. A meeting and Whisper go on, since a call does.
 */
export class UserAbsence {
  private isLocked = false;

  constructor(
    private readonly parts: CompanionParts<
      'globalPushToTalkShortcutMonitor' | 'pushToTalk' | 'openConversation' | 'activity' | 'turns' | 'interruptions'
    >,
  ) {}

  get isScreenLocked(): boolean {
    return this.isLocked;
  }

  start(): void {
    const { events } = desktop().power;
    events.on('suspend', this.handleLeaving).on('lock-screen', this.handleLock).on('unlock-screen', this.handleUnlock);
  }

  stop(): void {
    const { events } = desktop().power;
    events.off('suspend', this.handleLeaving).off('lock-screen', this.handleLock);
    events.off('unlock-screen', this.handleUnlock);
  }

  private readonly handleLock = (): void => {
    this.isLocked = true;
    this.handleLeaving();
  };

  private readonly handleUnlock = (): void => {
    this.isLocked = false;
    this.parts.activity.recomputeVoiceState();
  };

  private readonly handleLeaving = (): void => {
    const { globalPushToTalkShortcutMonitor, pushToTalk, openConversation, activity, turns, interruptions } =
      this.parts;
    if (turns.hasActedThisTurn) interruptions.stopEverything('escape');
    globalPushToTalkShortcutMonitor.cancelShortcut();
    // The keys may be up already, with the words still on their way.
    if (activity.isDictating) pushToTalk.cancelPress();
    openConversation.exitOpenConversation();
    activity.recomputeVoiceState();
  };
}
