/*
 * Connects the sparks to the rest of the companion. Three functions build the narrow hosts through
 * which the agent manager, the spoken delivery and the brief scheduler reach it, mostly by
 * closures that look things up when called. The wiring function copies the manager's state into
 * the store, passes agent events to the pages and stops sparks when the account or the settings no
 * longer allow them.
 */
import { isDeepStrictEqual } from 'node:util';
import { pushToPages } from '@main/shell/windows/rendererPage';
import { captureAgentScreenContext, withBrowserTab } from '@main/sparks/agentScreenContext';
import type { MorningBriefSchedulerHost } from '@main/sparks/brief/morningBriefScheduler';
import type { AgentManagerHost } from '@main/sparks/manager/agentManagerHost';
import { playChime } from '@main/sparks/manager/chime';
import type { SparkDeliverySchedulerHost } from '@main/sparks/voice/sparkDeliveryScheduler';
import type { CompanionManager } from '../companionManager';
import { showSparkResultCard } from './resultCard';

/**
 * The closures matter: brain, memory store and sign-in are looked up at each call, so a manager
 * that outlives a change of user or model does not hold on to old ones. Signed out, the places
 * manager is given as null.
 */
export function agentManagerHostOf(companion: CompanionManager): AgentManagerHost {
  return {
    screenContext: { captureAgentScreenContext, withBrowserTab },
    buildAgentBrain: () => companion.brainSettings.buildActiveModelClient(),
    getMemoryStore: () => companion.memoryStore,
    getPlacesManager: () => (companion.account.isSignedIn ? companion.placesManager : null),
    getCloudState: () => companion.store.getState().cloud,
    announceSpark: (agentId, kind) => companion.sparkDelivery.announce(agentId, kind),
    openControlCenter: (route) => companion.openControlCenter(route),
  };
}

/**
 * Speaking needs the user's setting, sparks being on and a signed-in account, all checked afresh
 * on each call. When the announcer is not quiet, `speak` resolves to false without saying
 * anything.
 */
export function sparkDeliveryHostOf(companion: CompanionManager): SparkDeliverySchedulerHost {
  return {
    isSpeakingEnabled: () =>
      companion.agentManager.getSettings().speakSummaries &&
      companion.agentManager.isEnabled &&
      companion.account.isSignedIn,
    isNaturalPause: () => companion.announcer.isNaturalPauseForSparks(),
    msSinceLastActivity: () => companion.activity.msSinceLastActivity,
    getBriefing: (agentId) => companion.agentManager.reader.getSparkBriefing(agentId),
    playChime,
    // The user may have begun to speak while the cards went up.
    speak: async (instruction, agentId) =>
      companion.announcer.isQuiet && companion.announcer.speakSparkUpdate(instruction, agentId),
    markHeard: (agentIds) => companion.agentManager.markHeard(agentIds),
    showResult: (agentId) => showSparkResultCard(companion, agentId),
  };
}

export function briefSchedulerHostOf(companion: CompanionManager): MorningBriefSchedulerHost {
  const briefState = () => companion.store.getState().morningBrief;
  return {
    getSettings: () => briefState().settings,
    getLastBriefDate: () => briefState().lastBriefDate,
    // Without a connected source or room for another spark, the scheduler is told to wait, even
    // when the user is signed in.
    isReadyToBrief: () => companion.account.isSignedIn && briefState().hasSources && companion.agentManager.canSpawn,
    startBrief: () => companion.morningBrief.startMorningBrief('scheduled'),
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
}: CompanionManager): void {
  // Runs on changes of the manager and of the brain settings, since either can alter whether
  // sparks are on.
  function syncAgentsState(): void {
    // The store still holds the state from the last sync, so on there and off in the manager means
    // sparks were just turned off. This must come before the update below, which overwrites the
    // old value; reading the state afterwards also takes in what the stop changed.
    if (store.getState().agents.isEnabled && !agentManager.isEnabled) agentManager.stopAll();
    const agents = agentManager.getState();
    // Much of what a spark does changes only its chat, and an update sends the whole state to every window.
    if (!isDeepStrictEqual(agents, store.getState().agents)) store.updateState({ agents });
  }

  // Fills the store once at the start, without waiting for a first event.
  syncAgentsState();
  agentManager.on('stateChange', syncAgentsState);
  brainSettings.on('recomputed', syncAgentsState);
  agentManager.on('agentEvent', (event) => {
    // Delivery drops what it holds for a removed spark, and the event still goes on to the pages.
    if (event.type === 'removed') sparkDelivery.forget(event.agentId);
    // Only a chat shows streamed words, and one that opens is given those it missed with its detail.
    if (event.type === 'textDelta' && !overlayWindowManager.isSettingsBoxOpen) return;
    pushToPages('overlay', 'onAgentEvent', event);
  });
  settingsBox.on('openingFromOrb', () => agentManager.prepareControlCenterContext());
  account.on('signedOut', () => agentManager.stopAll());
  // Covers one account replacing another with no sign-out between: pending deliveries end before
  // the manager turns to the new user.
  account.on('userChanged', () => {
    sparkDelivery.stop();
    agentManager.followUser();
  });
}
