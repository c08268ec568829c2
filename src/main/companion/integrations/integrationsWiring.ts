/*
 * Ties the integration manager to the companion in both directions: its changes go into the store,
 * while account events set which integrations are available or reset them. Tool calls take another
 * path, where a check gives either a refusal or a call that is ready to run.
 */
import { briefSourcesAmong } from '@common/sparks/morningBrief';
import type { ConnectedAppsSource } from '@main/brain/tools/turnToolkit';
import { checkIntegrationCall, runCheckedIntegrationCall } from '@main/integrations/integrationCalls';
import { integrationManager } from '@main/integrations/integrationManager';
import {
  buildIntegrationToolSchemas,
  connectedIntegrationNames,
  integrationsPromptAddendum,
  isIntegrationTool,
} from '@main/integrations/integrationTools';
import type { IntegrationCall } from '@main/toolkit/integrationTool';
import type { CompanionManager } from '../companionManager';

export const connectedAppsSource: ConnectedAppsSource = {
  connectedIntegrationNames,
  integrationsPromptAddendum,
  buildIntegrationToolSchemas,
  isIntegrationTool,
};

/**
 * The check is made at once, but the call waits for run, so the caller can weigh isOutward and
 * actionSummary in between. A refused call has no run.
 */
export function prepareIntegrationCall(toolName: string, rawInput: unknown): IntegrationCall {
  const check = checkIntegrationCall(toolName, rawInput);
  if (!check.isAllowed) return { refusal: check.result.text };
  const { isOutward, actionSummary } = check;
  return { isOutward, actionSummary, run: (signal) => runCheckedIntegrationCall(check, signal) };
}

export function wireConnectedApps({ store, account }: CompanionManager): void {
  integrationManager.on('change', (integrations) => {
    const hasSources = briefSourcesAmong(integrationManager.usableIntegrationIds).length > 0;
    // The current morningBrief is spread in, or its settings and lastBriefDate would be lost.
    store.updateState({ integrations, morningBrief: { ...store.getState().morningBrief, hasSources } });
  });
  account.on('configChanged', () => {
    // The ids come from the store, so they must be there before configChanged is emitted.
    integrationManager.setAvailableIntegrations(store.getState().cloud.availableIntegrationIds);
  });
  // A session that expires signs the user out without their asking.
  account.on('signedOut', () => integrationManager.reset());
}
