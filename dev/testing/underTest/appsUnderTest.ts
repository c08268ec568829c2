/*
 * Adds the wanted accounts to the cloud's app state first and refreshes the shared
 * `integrationManager` last, so that the refresh finds them there. `accountIds` keeps the order of
 * the arguments.
 */
import { type IntegrationId, integrationIds } from '@common/integrations/integrationCatalog';
import { integrationManager } from '@main/integrations/integrationManager';
import { onTestFinished } from 'vitest';
import { addAppAccount, connectedApps } from '../../cloud/integrations/connectedApps';
import { signedInCloud } from '../signedInCloud';

/** `integrationManager`, once it has read these accounts from a stand-in cloud that offers every app. */
export async function appsUnderTest(...connected: [IntegrationId, label: string][]) {
  const cloud = await signedInCloud();
  const apps = cloud.stateOf(connectedApps);
  const accountIds = connected.map(([integrationId, label]) => addAppAccount(apps, integrationId, label).id);
  // Registered before the refresh, so the shared manager is reset even when the refresh fails.
  onTestFinished(() => integrationManager.reset());
  integrationManager.setAvailableIntegrations(integrationIds);
  await integrationManager.refresh();
  return { cloud, apps, accountIds };
}
