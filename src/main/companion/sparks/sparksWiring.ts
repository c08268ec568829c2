import { captureAgentScreenContext, withBrowserTab } from '@main/sparks/agentScreenContext';
import type { AgentManagerHost } from '@main/sparks/manager/agentManagerHost';
import { pushAgentEventsToOverlays, type SparkRequestHost } from '@main/sparks/sparkRequests';
import type { CompanionParts } from '../companionParts';

export function agentManagerHostOf(
  parts: CompanionParts<'store' | 'account' | 'brainSettings' | 'memoryStore' | 'placesManager' | 'openControlCenter'>,
): AgentManagerHost {
  return {
    screenContext: { captureAgentScreenContext, withBrowserTab },
    buildAgentBrain: () => parts.brainSettings.buildActiveModelClient(),
    getMemoryStore: () => parts.memoryStore,
    getPlacesManager: () => (parts.account.isSignedIn ? parts.placesManager : null),
    getCloudState: () => parts.store.getState().cloud,
    announceSpark: () => {},
    openControlCenter: (route) => parts.openControlCenter(route),
  };
}

export function sparkRequestHostOf({
  agentManager,
  settingsBox,
}: CompanionParts<'agentManager' | 'settingsBox'>): SparkRequestHost {
  return {
    agentManager,
    putSettingsBoxAway: () => settingsBox.closeSettingsBox({ shouldRestoreFocus: false }),
    withSettingsBoxKeptOpen: (work) => settingsBox.withSettingsBoxKeptOpen(work),
  };
}

export function wireSparks({
  store,
  account,
  brainSettings,
  settingsBox,
  agentManager,
}: CompanionParts<'store' | 'account' | 'brainSettings' | 'settingsBox' | 'agentManager'>): void {
  function syncAgentsState(): void {
    if (store.getState().agents.isEnabled && !agentManager.isEnabled) agentManager.stopAll();
    store.updateState({ agents: agentManager.getState() });
  }

  syncAgentsState();
  agentManager.on('stateChange', syncAgentsState);
  brainSettings.on('recomputed', syncAgentsState);
  pushAgentEventsToOverlays(agentManager);
  settingsBox.on('openingFromOrb', () => agentManager.prepareControlCenterContext());
  account.on('signedOut', () => agentManager.stopAll());
}
