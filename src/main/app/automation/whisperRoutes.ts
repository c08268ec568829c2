/*
 * Lets an outside program read the whisper state and send it commands over the test hook. A posted
 * body is parsed against one schema, and the resulting command is carried out on the host, which
 * is passed in so that tests can replace it.
 */
import type { StartOutcome } from '@common/startOutcome';
import { type WhisperNudge, whisperNudges } from '@common/whisper/whisperSession';
import { type WhisperLens, whisperLenses } from '@common/whisper/whisperSettings';
import type { WhisperState } from '@common/whisper/whisperState';
import { z } from 'zod';
import { type AutomationReply, type AutomationRoutes, accepted, answered, refused } from './testHook';

/** Each command acts as the whisper panel's own control would. */
interface WhisperRoutesHost {
  /** `block` is the context that goes to the brain; `upcoming` the calendar events found. */
  inspect(): { state: WhisperState; block: string; upcoming: readonly object[] };
  start(): Promise<StartOutcome>;
  stop(): Promise<string>;
  ask(text: string): void;
  setLens(lens: WhisperLens): void;
  nudge(nudge: WhisperNudge): void;
}

/**
 * The action picks the one shape that the rest must fit, so a lens outside the list fails the
 * whole command.
 */
const whisperCommand = z.discriminatedUnion('action', [
  z.object({ action: z.literal('start') }),
  z.object({ action: z.literal('stop') }),
  z.object({ action: z.literal('ask'), text: z.string() }),
  z.object({ action: z.literal('lens'), text: z.enum(whisperLenses) }),
  z.object({ action: z.literal('nudge'), nudge: z.enum(whisperNudges) }),
]);

export function whisperRoutes(host: WhisperRoutesHost): AutomationRoutes {
  return {
    'GET /whisper': () => answered(host.inspect()),
    'POST /whisper': async (readJson) => {
      // A body that is not JSON makes readJson reject, which the hook answers with 500. Only JSON
      // that fits no command ends in the 400 below.
      const command = whisperCommand.safeParse(await readJson()).data;
      return command
        ? carryOut(command, host)
        : refused(400, 'action must be start, stop, ask {text} or nudge {nudge}');
    },
  };
}

/**
 * Start and stop are awaited, so their outcome is in the reply and a rejection becomes a 500. Ask
 * and nudge return nothing to wait for, so 202 says only that they were passed on.
 */
async function carryOut(command: z.infer<typeof whisperCommand>, host: WhisperRoutesHost): Promise<AutomationReply> {
  switch (command.action) {
    case 'start':
      return answered(await host.start());
    case 'stop':
      return answered({ message: await host.stop() });
    case 'ask':
      host.ask(command.text);
      return accepted;
    case 'lens':
      host.setLens(command.text);
      return answered({ lens: command.text });
    case 'nudge':
      host.nudge(command.nudge);
      return accepted;
  }
}
