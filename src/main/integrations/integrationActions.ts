/*
 * Passes each integration action on to `integrationManager`, which does the work, with just the
 * fields that the call needs.
 */
import type { IntegrationAction } from '@common/actions/integrationAction';
import type { Handlers } from '@common/handlers';
import { integrationManager } from './integrationManager';

export const integrationActions: Handlers<IntegrationAction> = {
  connectIntegration: ({ integrationId }) => integrationManager.connect(integrationId),
  cancelIntegrationConnect: () => integrationManager.cancelConnect(),
  disconnectIntegration: ({ integrationId }) => integrationManager.disconnect(integrationId),
  // The same call as for the whole app, narrowed to one account by its id.
  disconnectIntegrationAccount: ({ integrationId, accountId }) =>
    integrationManager.disconnect(integrationId, accountId),
  setIntegrationAccountRole: ({ accountId, role }) => integrationManager.setAccountRole(accountId, role),
};
