/*
 * Answers what the sparks page asks for, as actions and as calls, through one host built from the
 * companion. The shared request code thus sees the agent manager and two settings box functions,
 * not the whole companion.
 */
import type { SparksAction } from '@common/actions/sparksAction';
import type { Handlers } from '@common/handlers';
import { type SparkRequestHost, sparkActions, sparkCalls } from '@main/sparks/sparkRequests';
import type { CompanionManager } from '../companionManager';

export function sparkPageActions(companion: CompanionManager): Handlers<SparksAction> {
  // The brief's handlers come after the spread, so they would win over a shared action of the same
  // name.
  return {
    ...sparkActions(requestHostOf(companion)),
    setMorningBriefSettings: ({ changes }) => companion.morningBrief.setMorningBriefSettings(changes),
    startMorningBrief: () => companion.morningBrief.startMorningBrief('asked'),
  };
}

export function sparkPageCalls(companion: CompanionManager) {
  return sparkCalls(requestHostOf(companion));
}

function requestHostOf({ agentManager, settingsBox }: CompanionManager): SparkRequestHost {
  return {
    agentManager,
    putSettingsBoxAway: () => settingsBox.closeSettingsBox({ shouldRestoreFocus: false }),
    withSettingsBoxKeptOpen: (work) => settingsBox.withSettingsBoxKeptOpen(work),
  };
}
