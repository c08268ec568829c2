/*
 * Maps the whisper actions and the one whisper query that a page can send to the manager, its
 * history, its call watcher or the controls. Each handler only unpacks its fields and passes them
 * on, so the rules for them belong to the objects called.
 */
import type { WhisperAction } from '@common/actions/whisperAction';
import type { Handlers } from '@common/handlers';
import type { PageCalls } from '@main/shell/pageCalls';
import type { CompanionManager } from '../companionManager';

export function whisperActions({ whisperManager, whisperControls }: CompanionManager): Handlers<WhisperAction> {
  return {
    // Starts from here are marked as coming from the panel, as questions below are marked as
    // typed.
    startWhisper: ({ lens }) => whisperManager.start({ source: 'panel', lens }),
    stopWhisper: () => whisperManager.stop(),
    whisperAsk: ({ text }) => whisperManager.ask(text, 'typed'),
    whisperNudge: ({ nudge }) => whisperManager.nudge(nudge),
    setWhisperLens: ({ lens }) => whisperManager.setLens(lens),
    setWhisperFormat: ({ format }) => whisperManager.setFormat(format),
    setWhisperPrep: ({ text }) => whisperManager.setPrep(text),
    setWhisperPaused: ({ isPaused }) => whisperManager.setPaused(isPaused),
    setWhisperSettings: ({ changes }) => whisperManager.setSettings(changes),
    // Goes through the controls, unlike the other settings here, which go to the manager.
    setWhisperNotes: ({ enabled }) => whisperControls.setWhisperNotes(enabled),
    dismissWhisperReply: () => whisperManager.dismissReply(),
    dismissWhisperOffer: () => whisperManager.callWatcher.dismissOffer(),
    dismissWhisperEndCard: () => whisperManager.history.dismissEndCard(),
    deleteWhisperSession: ({ sessionId }) => whisperManager.history.deleteSession(sessionId),
  };
}

export function whisperCalls({ whisperManager }: CompanionManager): PageCalls<'getWhisperSession'> {
  return {
    // The id arrives from the page unchecked, so a value that is not text gives null and does not
    // reach the history.
    getWhisperSession: (_sender, sessionId) =>
      typeof sessionId === 'string' ? whisperManager.history.getSession(sessionId) : null,
  };
}
