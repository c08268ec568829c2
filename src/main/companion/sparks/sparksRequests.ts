import type { SparksAction } from '@common/actions/sparksAction';
import type { Handlers } from '@common/handlers';
import { type SparkRequestHost, sparkActions, sparkCalls } from '@main/sparks/sparkRequests';
import type { CompanionParts } from '../companionParts';

type Parts = CompanionParts<'agentManager' | 'settingsBox' | 'morningBrief'>;

export function sparkPageActions(parts: Parts): Handlers<SparksAction> {
  return {
    ...sparkActions(requestHostOf(parts)),
    setMorningBriefSettings: ({ changes }) => parts.morningBrief.setMorningBriefSettings(changes),
    startMorningBrief: () => parts.morningBrief.startMorningBrief('asked'),
  };
}

export function sparkPageCalls(parts: Parts) {
  return sparkCalls(requestHostOf(parts));
}

function requestHostOf({ agentManager, settingsBox }: Parts): SparkRequestHost {
  return {
    agentManager,
    putSettingsBoxAway: () => settingsBox.closeSettingsBox({ shouldRestoreFocus: false }),
    withSettingsBoxKeptOpen: (work) => settingsBox.withSettingsBoxKeptOpen(work),
  };
}
