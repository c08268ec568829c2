/*
 * Connects the whisper routes to the running app's whisper manager. State is read anew at each
 * request, not when the routes are built.
 */
import type { CompanionManager } from '@main/companion/companionManager';
import type { AutomationRoutes } from './testHook';
import { whisperRoutes } from './whisperRoutes';

export function whisperAutomation({ whisperManager }: CompanionManager): AutomationRoutes {
  return whisperRoutes({
    inspect: () => ({
      state: whisperManager.state,
      block: whisperManager.contextBlock(),
      upcoming: whisperManager.arming.upcomingCallEvents,
    }),
    start: () => whisperManager.start({ source: 'panel' }),
    // The async wrapper turns a plain result or a throw into the promise that the host interface
    // asks for.
    stop: async () => whisperManager.stop(),
    ask: (text) => whisperManager.ask(text, 'typed'),
    setLens: (lens) => whisperManager.setLens(lens),
    nudge: (nudge) => whisperManager.nudge(nudge),
  });
}
