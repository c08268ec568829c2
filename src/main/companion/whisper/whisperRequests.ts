import type { WhisperAction } from '@common/actions/whisperAction';
import type { Handlers } from '@common/handlers';
import type { AutomationRoutes } from '@main/shell/automation/testHook';
import { whisperRoutes } from '@main/shell/automation/whisperRoutes';
import type { PageCalls } from '@main/shell/requests/pageCalls';
import type { CompanionManager } from '../companionManager';

export function whisperActions({ whisperManager, whisperControls }: CompanionManager): Handlers<WhisperAction> {
  return {
    startWhisper: ({ lens }) => whisperManager.start({ source: 'panel', lens }),
    stopWhisper: () => whisperManager.stop(),
    whisperAsk: ({ text }) => whisperManager.ask(text, 'typed'),
    whisperNudge: ({ nudge }) => whisperManager.nudge(nudge),
    setWhisperLens: ({ lens }) => whisperManager.setLens(lens),
    setWhisperFormat: ({ format }) => whisperManager.setFormat(format),
    setWhisperPrep: ({ text }) => whisperManager.setPrep(text),
    setWhisperPaused: ({ isPaused }) => whisperManager.setPaused(isPaused),
    setWhisperSettings: ({ changes }) => whisperManager.setSettings(changes),
    setWhisperNotes: ({ enabled }) => whisperControls.setWhisperNotes(enabled),
    dismissWhisperReply: () => whisperManager.dismissReply(),
    dismissWhisperOffer: () => whisperManager.callWatcher.dismissOffer(),
    dismissWhisperEndCard: () => whisperManager.history.dismissEndCard(),
    deleteWhisperSession: ({ sessionId }) => whisperManager.history.deleteSession(sessionId),
  };
}

export function whisperCalls({ whisperManager }: CompanionManager): PageCalls<'getWhisperSession'> {
  return {
    getWhisperSession: (_sender, sessionId) =>
      typeof sessionId === 'string' ? whisperManager.history.getSession(sessionId) : null,
  };
}

export function whisperAutomation({ whisperManager }: CompanionManager): AutomationRoutes {
  return whisperRoutes({
    inspect: () => ({
      state: whisperManager.state,
      block: whisperManager.contextBlock(),
      upcoming: whisperManager.arming.upcomingCallEvents,
    }),
    start: () => whisperManager.start({ source: 'panel' }),
    stop: async () => whisperManager.stop(),
    ask: (text) => whisperManager.ask(text, 'typed'),
    setLens: (lens) => whisperManager.setLens(lens),
    nudge: (nudge) => whisperManager.nudge(nudge),
  });
}
