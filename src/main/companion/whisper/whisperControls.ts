/*
 * Turns key chords, heard words and tool calls into commands for the whisper manager, and carries
 * a panel reply back into an ordinary turn. That turn gets callbacks bound to its reply, so the
 * answer is written into the panel and not spoken. Sessions are started and stopped by the
 * manager; the code here decides whether a request may go through, by onboarding, settings,
 * sign-in and whether a session is on.
 */
import type { WhisperNudge, WhisperReply } from '@common/whisper/whisperSession';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import type { ShortcutChord } from '@main/screen/input/globalPushToTalkShortcutMonitor';
import type { WhisperToolCall } from '@main/toolkit/handOffs';
import { areMeetingsAvailable } from '../availability';
import type { CompanionParts } from '../companionParts';
import { whisperStopPattern } from '../hearing/phrases';

/**
 * satisfies checks the names but keeps the exact keys. Once "w" and "n" are dealt with, the
 * remaining chords can be looked up without an undefined case, and a new chord without an entry
 * does not compile.
 */
const nudgeByChord = { enter: 'answer', up: 'missed', s: 'screen' } satisfies Partial<
  Record<ShortcutChord, WhisperNudge>
>;

/** The ways to Whisper that pass through the companion: the keys, the voice, the brain's tools and the silent turn. */
export class WhisperControls {
  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'account'
      | 'turns'
      | 'interruptions'
      | 'lasso'
      | 'zerirDictationManager'
      | 'meetingsManager'
      | 'whisperManager'
      | 'whisperMemory'
    >,
  ) {}

  handleShortcutChord(chord: ShortcutChord): void {
    const { store, whisperManager, meetingsManager, zerirDictationManager, lasso } = this.parts;
    if (!store.getState().hasCompletedOnboarding || !whisperManager.settings.isHotkeysEnabled) return;
    // Only "w" can start a session. Any other chord without one returns here, before the dictation
    // is cancelled, so the press goes on as normal speech.
    if (chord !== 'w' && !whisperManager.isOn) return;

    // A chord begins with the keys of push-to-talk, which has therefore started.
    zerirDictationManager.cancelCurrentDictation();
    lasso.forget();
    if (chord === 'w') this.toggle();
    else if (chord === 'n') this.setWhisperNotes(!meetingsManager.isRecording);
    else whisperManager.nudge(nudgeByChord[chord], 'hotkey');
  }

  /** During a session, all that the user says to Pavu is Whisper's. Gives whether there is one. */
  takeHeardWords(text: string): boolean {
    const { whisperManager } = this.parts;
    if (!whisperManager.isOn) return false;
    if (whisperStopPattern.test(text.trim())) whisperManager.stop();
    else whisperManager.ask(text, 'voice');
    return true;
  }

  /**
   * A refusal or a failed start goes back to the brain as a tool error, so that it can tell the
   * user.
   */
  async runWhisperTool(call: WhisperToolCall): Promise<ToolResult> {
    const { account, whisperManager } = this.parts;
    if (!account.isSignedIn) return toolError('Whisper is not available while signed out.');
    if (call.type === 'stop_whisper') return { text: whisperManager.stop() };
    const { isStarted, message } = await whisperManager.start({ source: 'tool', lens: call.input.lens });
    return isStarted ? { text: message } : toolError(message);
  }

  runWhisperReplyTurn(reply: WhisperReply, prompt: string): void {
    const { turns, interruptions, whisperManager, whisperMemory } = this.parts;
    // begin() would stop a running turn as well, but only once a client is found. Here the old
    // answer stops even if the new turn cannot start.
    if (turns.isRunning) interruptions.stopEverything('new-question');
    void turns.runUserTurn(prompt, {
      kind: 'user',
      trigger: 'whisper',
      whisper: {
        reply,
        recallMemory: () => whisperMemory.recallFor(reply, prompt),
        // Bound to the id of this reply, so that text streamed for it cannot land in a newer one.
        appendReplyText: (text) => whisperManager.appendReplyText(reply.id, text),
        finishReply: () => whisperManager.finishReply(reply.id),
        failReply: (message) => whisperManager.failReply(reply.id, message),
      },
    });
  }

  setWhisperNotes(shouldTakeNotes: boolean): void {
    const { store, meetingsManager } = this.parts;
    // Asking for the state that already holds does nothing, so a repeated request neither starts a
    // second recording nor stops one twice.
    if (!areMeetingsAvailable(store.getState()) || shouldTakeNotes === meetingsManager.isRecording) return;
    void (shouldTakeNotes ? meetingsManager.start() : meetingsManager.stop());
  }

  /**
   * Stopping needs no sign-in; only a start is refused while signed out, with the hint in its
   * place.
   */
  private toggle(): void {
    const { account, whisperManager } = this.parts;
    if (whisperManager.isOn) whisperManager.stop();
    else if (account.isSignedIn) void whisperManager.start({ source: 'hotkey' });
    else account.showSignedOutHint();
  }
}
