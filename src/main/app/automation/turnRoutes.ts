import { z } from 'zod';
import { type AutomationRoutes, accepted, answered, refused } from './testHook';

interface TurnRoutesHost {
  recentTurnReports(): readonly object[];
  simulateWakeForTests(): void;
  /** As the final transcript of a push-to-talk. */
  handleHeard(text: string): void;
}

const heard = z.object({ text: z.string().trim().min(1) });

export function turnRoutes(host: TurnRoutesHost): AutomationRoutes {
  return {
    'GET /turns': () => answered(host.recentTurnReports()),
    'POST /wake': () => {
      host.simulateWakeForTests();
      return accepted;
    },
    'POST /heard': async (readJson) => {
      const body = heard.safeParse(await readJson()).data;
      if (!body) return refused(400, 'text required');
      // The reply goes out first; how the turn went is read from /turns.
      setImmediate(() => host.handleHeard(body.text));
      return accepted;
    },
  };
}
