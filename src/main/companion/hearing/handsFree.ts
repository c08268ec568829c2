import { secondMs } from '@common/durations';
import { redactSecrets } from '@common/redactSecrets';
import { Timer } from '@main/shell/timing';
import { normalizePavuName } from '@main/voice/vocabulary/pavuName';
import type { CompanionParts } from '../companionParts';
import { dismissalPattern } from './phrases';

const openConversationIdleTimeoutMs = 25 * secondMs;
const resumeListeningDelayMs = 400;

/** The listening of an open conversation: one utterance at a time, and never while Pavu itself can be heard. */
export class HandsFree {
  private isUserSpeaking = false;
  private readonly openConversationIdleTimer = new Timer();
  private readonly resumeListeningTimer = new Timer();

  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'openConversationListener'
      | 'latencyTracer'
      | 'account'
      | 'activity'
      | 'openConversation'
      | 'heard'
      | 'turns'
      | 'turnMemory'
      | 'speaker'
      | 'screenContext'
      | 'watching'
      | 'tourManager'
    >,
  ) {}

  get isOpenSpeechDetected(): boolean {
    return this.isUserSpeaking;
  }

  start(): void {
    this.parts.openConversationListener.start();
    this.resetOpenConversationIdleTimer();
  }

  stop(): void {
    this.parts.openConversationListener.stop();
    this.isUserSpeaking = false;
    this.openConversationIdleTimer.stop();
    this.resumeListeningTimer.stop();
  }

  handleSpeechActivity(isSpeaking: boolean): void {
    const { screenContext, turnMemory, latencyTracer, activity } = this.parts;
    this.isUserSpeaking = isSpeaking;
    if (isSpeaking) {
      this.resetOpenConversationIdleTimer();
      screenContext.startEarlyScreenCapture();
      turnMemory.prefetchNickname();
    } else {
      latencyTracer.begin();
    }
    activity.recomputeVoiceState();
  }

  handleOpenConversationUtterance(transcript: string): void {
    const { store, account, openConversation, heard, turns } = this.parts;
    if (!account.isSignedIn) openConversation.exitOpenConversation();
    if (!openConversation.isOpen) return;
    const text = normalizePavuName(transcript).trim();
    if (heard.followPacingWord(text)) return;

    console.log(`🗣️ Heard (open): ${redactSecrets(text)}`);
    this.resetOpenConversationIdleTimer();
    if (dismissalPattern.test(text)) {
      this.sayGoodbye();
      return;
    }
    store.updateState({ lastTranscript: text });
    if (this.parts.watching.tryStartWatchingFromSpeech(text, 'open_conversation')) return;
    void turns.runUserTurn(text, { kind: 'user', trigger: 'open_conversation' });
  }

  syncOpenConversationListening(): void {
    const { openConversation, openConversationListener, activity } = this.parts;
    if (!openConversation.isOpen) return;
    if (activity.isAnsweringOrActing) {
      this.resumeListeningTimer.stop();
      openConversationListener.setPaused(true);
    } else if (!this.resumeListeningTimer.isRunning) {
      this.resumeListeningTimer.start(resumeListeningDelayMs, () => openConversationListener.setPaused(false));
    }
  }

  resetOpenConversationIdleTimer(): void {
    const { openConversation, activity } = this.parts;
    if (!openConversation.isOpen) return;
    this.openConversationIdleTimer.start(openConversationIdleTimeoutMs, () => {
      if (activity.isAnswering || this.isUserSpeaking) this.resetOpenConversationIdleTimer();
      else openConversation.exitOpenConversation();
    });
  }

  private sayGoodbye(): void {
    const { tourManager, openConversation, speaker } = this.parts;
    const { isAwaitingPortalClose } = tourManager;
    openConversation.exitOpenConversation();
    if (!isAwaitingPortalClose) speaker.speakStandalone('see you.');
  }
}
