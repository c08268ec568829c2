import { isDeepStrictEqual } from 'node:util';
import { pushToPages } from '@main/shell/windows/rendererPage';
import { captureAgentScreenContext, withBrowserTab } from '@main/sparks/agentScreenContext';
import type { MorningBriefSchedulerHost } from '@main/sparks/brief/morningBriefScheduler';
import type { AgentManagerHost } from '@main/sparks/manager/agentManagerHost';
import { playChime } from '@main/sparks/manager/chime';
import type { SparkDeliverySchedulerHost } from '@main/sparks/voice/sparkDeliveryScheduler';
import type { CompanionParts } from '../companionParts';
import { type ResultCardParts, showSparkResultCard } from './resultCard';

export function agentManagerHostOf(
  parts: CompanionParts<
    'store' | 'account' | 'brainSettings' | 'memoryStore' | 'placesManager' | 'sparkDelivery' | 'openControlCenter'
  >,
): AgentManagerHost {
  return {
    screenContext: { captureAgentScreenContext, withBrowserTab },
    buildAgentBrain: () => parts.brainSettings.buildActiveModelClient(),
    getMemoryStore: () => parts.memoryStore,
    getPlacesManager: () => (parts.account.isSignedIn ? parts.placesManager : null),
    getCloudState: () => parts.store.getState().cloud,
    announceSpark: (agentId, kind) => parts.sparkDelivery.announce(agentId, kind),
    openControlCenter: (route) => parts.openControlCenter(route),
  };
}

export function sparkDeliveryHostOf(
  parts: ResultCardParts & CompanionParts<'account' | 'activity' | 'announcer'>,
): SparkDeliverySchedulerHost {
  return {
    isSpeakingEnabled: () =>
      parts.agentManager.getSettings().speakSummaries && parts.agentManager.isEnabled && parts.account.isSignedIn,
    isNaturalPause: () => parts.announcer.isNaturalPauseForSparks(),
    msSinceLastActivity: () => parts.activity.msSinceLastActivity,
    getBriefing: (agentId) => parts.agentManager.reader.getSparkBriefing(agentId),
    playChime,
    // The user may have begun to speak while the cards went up.
    speak: async (instruction, agentId) =>
      parts.announcer.isQuiet && parts.announcer.speakSparkUpdate(instruction, agentId),
    markHeard: (agentIds) => parts.agentManager.markHeard(agentIds),
    showResult: (agentId) => showSparkResultCard(parts, agentId),
  };
}

export function briefSchedulerHostOf(
  parts: CompanionParts<'store' | 'account' | 'agentManager' | 'morningBrief'>,
): MorningBriefSchedulerHost {
  const briefState = () => parts.store.getState().morningBrief;
  return {
    getSettings: () => briefState().settings,
    getLastBriefDate: () => briefState().lastBriefDate,
    isReadyToBrief: () => parts.account.isSignedIn && briefState().hasSources && parts.agentManager.canSpawn,
    startBrief: () => parts.morningBrief.startMorningBrief('scheduled'),
  };
}

export function wireSparks({
  store,
  account,
  brainSettings,
  settingsBox,
  overlayWindowManager,
  agentManager,
  sparkDelivery,
}: CompanionParts<
  'store' | 'account' | 'brainSettings' | 'settingsBox' | 'overlayWindowManager' | 'agentManager' | 'sparkDelivery'
>): void {
  function syncAgentsState(): void {
    if (store.getState().agents.isEnabled && !agentManager.isEnabled) agentManager.stopAll();
    const agents = agentManager.getState();
    // Much of what a spark does changes only its chat, and an update sends the whole state to every window.
    if (!isDeepStrictEqual(agents, store.getState().agents)) store.updateState({ agents });
  }

  syncAgentsState();
  agentManager.on('stateChange', syncAgentsState);
  brainSettings.on('recomputed', syncAgentsState);
  agentManager.on('agentEvent', (event) => {
    if (event.type === 'removed') sparkDelivery.forget(event.agentId);
    // Only a chat shows streamed words, and one that opens is given those it missed with its detail.
    if (event.type === 'textDelta' && !overlayWindowManager.isSettingsBoxOpen) return;
    pushToPages('overlay', 'onAgentEvent', event);
  });
  settingsBox.on('openingFromOrb', () => agentManager.prepareControlCenterContext());
  account.on('signedOut', () => agentManager.stopAll()).on('userChanged', () => sparkDelivery.stop());
}
