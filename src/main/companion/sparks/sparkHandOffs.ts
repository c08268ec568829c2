/*
 * Starts background sparks for the brain's tools and words the outcome as a tool result the brain
 * can act on. The manager is asked first whether sparks are on, and a refusal comes back as an
 * error text instead of an exception. The parts are read at call time, so one set of hand-offs
 * follows later changes in them.
 */
import { toolError } from '@main/brain/tools/toolResult';
import { runSparkRequest } from '@main/sparks/voice/runSparkRequest';
import { sparksOffMessage } from '@main/sparks/voice/sparkPhrases';
import { sparkSentResult } from '@main/sparks/voice/sparkSentResult';
import type { HandOffHost } from '@main/toolkit/handOffs';
import type { CompanionParts } from '../companionParts';

const noBrainMessage =
  "Couldn't start a spark (no brain available). Tell the user in a few words and offer to help directly.";

/** What the brain's spark tools do. */
export function sparkHandOffs(
  parts: CompanionParts<'agentManager' | 'screenContext' | 'morningBrief'>,
): Pick<HandOffHost, 'startBackgroundAgent' | 'handleSparkRequest' | 'startDailyBrief'> {
  return {
    startBackgroundAgent({ role, title, task, useScreenContext }) {
      const { agentManager, screenContext } = parts;
      if (!agentManager.isEnabled) return toolError(`${sparksOffMessage} Help directly instead.`);
      const existingCaptures = screenContext.getLatestScreenCaptures();
      // These are the latest captures the companion already holds; no new screenshot is asked for
      // here. A null role becomes undefined.
      const agentId = agentManager.spawn({ role: role ?? undefined, title, task, useScreenContext, existingCaptures });
      if (!agentId) return toolError(noBrainMessage);
      // The briefings are read after the spawn, which is why the id goes along with them.
      return { text: sparkSentResult(agentId, title, agentManager.reader.getSparkBriefings()) };
    },
    handleSparkRequest: (request) =>
      parts.agentManager.isEnabled ? runSparkRequest(parts.agentManager, request) : toolError(sparksOffMessage),
    startDailyBrief: () => parts.morningBrief.startDailyBrief(),
  };
}
